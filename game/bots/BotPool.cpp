#include "game/bots/BotPool.h"

#include <algorithm>
#include <ranges>

#include "engine/core/PlainText.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/net/NetObject.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/bots/BotController.h"
#include "game/bots/TestBots.h"
#include "game/bots/recording/PathPanel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/player/PlayerEvents.h"
#include "game/session/match/BattleMatchMaker.h"

namespace game {
namespace {

constexpr int InAdvance = 3;  // bodies that are made before any bot comes

BotSettingsContainer BotState(GameModeType mode, int number) {
  if (mode == GameModeType::Art) return {.IsImmortal = true, .IsRespawn = true};
  if (mode != GameModeType::Test) return {.IsActivateShoot = true, .IsMoveByPoints = true, .IsRespawn = true};
  if (number == 1 || number == 2) return {.IsRespawn = true};
  if (number == 3) return {.IsImmortal = true, .IsMoveByPoints = true, .IsRespawn = true};
  return {};
}

Ref<BotController> CreateBody() {
  const PlayerCreationData data{
      .Seed = Random::Shared().Below(100), .IsPlayer = false, .BaseBodyType = BodyType::HumanMale};
  const auto body = NetObject::Create("BotRepresent", Vec3(0), Quat(1, 0, 0, 0), {data.Serialize()}, Owned::ByRoom);
  return body ? body->Find<BotController>() : nullptr;
}

// A body that no bot uses yet. Such bodies are switched off.
Ref<BotController> TakeBody() {
  for (const Ref<BotController>& body : Scenes::FindAll<BotController>(Which::All)) {
    if (!body->Object().IsSetActive()) return body;
  }
  return CreateBody();
}

std::vector<MainWeaponModel> WeaponsOf(const BotPackage& package) {
  std::vector<MainWeaponModel> weapons;
  for (const PlayerWeapon& weapon : package.weapons) {
    MainWeaponModel& model = weapons.emplace_back();
    model.ServerContainer.ApplyConfig(weapon.RemoteConfig);
    model.SkinId = weapon.SkinId;
  }
  return weapons;
}

CS_BotDynamicInfo InfoOf(const BotPackage& package) {
  const PlayerDynamicInfo& info = package.info;
  return {.level = info.Level,
          .tier = info.Tier,
          .health = info.Health,
          .armor = info.Armor,
          .melee_attack = info.MeleeAttack,
          .regeneration = info.Regeneration,
          .battleEffectiveVisual = info.BattleEffectiveVisual,
          .avatar = package.avatar};
}

PlayerInitializationData Describe(const BotPackage& package, const BotSettingsContainer& settings) {
  const CS_BotSkinModel& skin = package.skin;
  return {.PlayerName = package.name,
          .UserId = package.ID,
          .sUserId = package.ID,
          .Team = package.team,
          .Weapons = {.MainWeapons = WeaponsOf(package),
                      .MeleeWeapon = MeleeWeaponModel("S1_Knife"),
                      .ActiveAbility = TheGame::ioc().getClass<IPlayerEquipment>()->Ability().ToPhotonData()},
          .SkinConfiguration = {skin.shm, skin.sh, skin.sb, static_cast<BodyType>(skin.st)},
          .BotData = package.data,
          .DynamicInfo = InfoOf(package),
          .BotSettings = settings};
}

// Describes a test bot: it looks as a developer has chosen, and has the health of this client's player.
BotPackage PackageOf(const BotSettingsData& bot, std::size_t number) {
  IGameModel& model = Model();
  const std::vector<RemoteWeaponConfig>& weapons = model.GameConfig().weapons;
  const auto weapon = static_cast<std::size_t>(std::clamp<int>(bot.WeaponId, 0, static_cast<int>(weapons.size()) - 1));
  const PlayerAppearance& look = bot.BodyPart;
  return {.ID = "TestBot" + std::to_string(number),
          .skin = {.sh = look.HeadId, .st = static_cast<int>(look.Type), .sb = look.BodyId, .shm = look.HelmetId},
          .weapons = {{.Id = weapons.at(weapon).id, .RemoteConfig = weapons.at(weapon)}},
          .info = model.Player().PlayerDynamicInfo()};
}

GameModeType Mode() { return FindController<IBattleModeController>()->CurrentMode(); }

}  // namespace

void BotPool::OnCreate() {
  ControllersManager::Instance().AddController(this);
  for (const Ref<TextAsset>& file : Resources::LoadAll<TextAsset>("BotPath/" + Scenes::Active().name)) {
    if (std::optional<BotPath> path = BotPath::FromJson(file->text)) m_paths.push_back(std::move(*path));
  }
}

void BotPool::OnStart() {
  Broadcaster::On<BotPackage>() += {this, &BotPool::NewBotAdded};
  Broadcaster::On<MatchDelBot>() += {this, &BotPool::OnDelBot};
  Broadcaster::On<PlayerCreated>() += {this, &BotPool::OnPlayerCreated};
  for (int i = 0; i < InAdvance && Room::Current().IsMaster(); ++i) CreateBody();
}

// Prepares the developers' modes: a panel that records paths, and for artists the bots that they have dressed.
void BotPool::OnPlayerCreated(const PlayerCreated& created) {
  IGamePlayerController& player = created.player;
  if (!player.IsCurrentPlayer()) return;
  NavMesh::Current();  // builds the mesh now, behind the loading screen, not as the first bot sets out
  if (!Room::Current().IsMaster()) return;
  if (Mode() == GameModeType::BuildingPath) {
    TheGame::ioc().getClass<IGuiManager>()->Show<PathPanel>(DisplayMode::Persistent)->Init(player);
  }
  if (Mode() != GameModeType::Art) return;
  for (const BotSettingsData& bot : BotsSettingsData::Load().data)
    m_botsData.push_back(PackageOf(bot, m_botsData.size()));
  m_addBot = StartRoutine(AddBots());
}

void BotPool::NewBotAdded(const BotPackage& package) {
  if (!Room::Current().IsMaster() || Mode() == GameModeType::Art || Mode() == GameModeType::BuildingPath) return;
  if (package.weapons.empty()) return CinderLog::LogError("Bot {0} has no weapon", package.ID);
  std::erase_if(m_botsData, [&](const BotPackage& other) { return other.ID == package.ID; });
  m_botsData.push_back(package);
  if (!m_addBot.IsRunning()) m_addBot = StartRoutine(AddBots());
}

// Adds one bot after the other, since each takes a moment to dress. Leaves out bots that are there already, since a new
// master is told of all bots. After the battle's end none is added: it would stand in some clients' score tables only.
Routine BotPool::AddBots() {
  const auto mode = FindController<IBattleModeController>();
  while (!m_botsData.empty() && Room::Current().IsMaster() && !mode->IsEndBattle()) {
    const BotPackage package = std::move(m_botsData.front());
    m_botsData.pop_front();
    if (FindController<IBattleSceneController>()->GetPlayerByID(package.ID)) continue;
    ++m_botCount;
    const Ref<BotController> body = TakeBody();
    const auto settings = BotState(Mode(), m_botCount);
    if (body) body->Object().Find<IGamePlayerController>()->Init(Describe(package, settings));
    co_await seconds(0.5);
  }
  if (m_botsData.empty()) mode->SetBotsSpawned();
}

// After the battle's end none goes: it would be missing in this client's result only.
void BotPool::OnDelBot(const MatchDelBot& bot) {
  const std::string id = std::to_string(bot.id);
  std::erase_if(m_botsData, [&](const BotPackage& package) { return package.ID == id; });
  const auto body = FindController<IBattleSceneController>()->GetPlayerByID(id);
  if (body && Room::Current().IsMaster() && !FindController<IBattleModeController>()->IsEndBattle()) DestroyBot(*body);
}

void BotPool::DestroyBot(IGamePlayerController& bot) {
  --m_botCount;
  bot.PerformDestroy();
  CreateBody();
}

std::vector<int> BotPool::PlayerIdsPerTeam(Team team) const {
  std::vector<int> ids;
  for (const Ref<PlayerModel>& player : FindController<IBattleSceneController>()->AllPlayerModels()) {
    if (player->Team != team) continue;
    ids.push_back(player->IsPlayer ? player->PhotonView->Owner().number : ReadNumber<int>(player->ID).value_or(0));
  }
  const auto [first, last] = m_reservedIds.equal_range(team);
  std::ranges::copy(std::ranges::subrange(first, last) | std::views::values, std::back_inserter(ids));
  return ids;
}

void BotPool::CreateBotFromCheatPanel() {
  const bool isAllowed = Room::Current().IsMaster() || Mode() == GameModeType::BuildingPath;
  if (!isAllowed || Mode() == GameModeType::Deathmatch || Mode() == GameModeType::Test) return;
  const bool isRedSmaller = PlayerIdsPerTeam(Team::red).size() < PlayerIdsPerTeam(Team::blue).size();
  m_reservedIds.emplace(isRedSmaller ? Team::red : Team::blue, Random::Shared().Below(10000));
}

const BotPath* BotPool::GetBotPath(Vec3 place) const {
  const auto way = [place](const BotPath& path) { return glm::distance(path.Start(), place); };
  return MinBy(m_paths, way);
}

BotConfigModel BotPool::ConfigFor(const PlayerInitializationData& bot) const {
  return m_botsConfigPreset->UseBotsPreset ? *m_botsConfigPreset : bot.BotData;
}

static const Registered<BotPool> registered;

}  // namespace game
