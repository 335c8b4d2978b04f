#include "game/player/PlayerController.h"

#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/score/IKillsController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/player/Claims.h"
#include "game/player/PlayerComponent.h"
#include "game/player/PlayerRig.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/IConnectionController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {
namespace {

// Gives a player a rig from a pool, for as long as the player's object exists. The first call makes the pool, with
// `expected` rigs.
void AddRig(SceneObject& player, const Ref<SceneObject>& prefab, int expected) {
  if (!prefab) return;
  ObjectPool::CreatePool(*prefab, expected);
  ObjectPool::Spawn(*prefab, {.parent = player, .position = prefab->LocalPosition(), .worldPositionStays = false});
}

}  // namespace

// --- Creation in the room

void PlayerController::OnCreate() {
  AddRig(Object(), m_characterPrefab, 7);
  AddRig(Object(), m_vfxPrefab, 8);
  Broadcaster::On<SetPlayerInFocus>() +=
      {this, [this](const SetPlayerInFocus& focus) { FocusedOnPlayer.Raise(bool(focus.enemy)); }};
  Broadcaster::On<SetPlayerAsTarget>(Object()) += By(this, [this] {
    if (!IsCurrentPlayer()) SelectedAsTarget.Raise();
  });
  Room::Current().PlayerChanged += {this, &PlayerController::OnPlayerChanged};
}

void PlayerController::OnNetCreated(const NetValues& data) {
  const Bytes* bytes = data.empty() ? nullptr : std::get_if<Bytes>(&data.front());
  const auto creation = bytes ? PlayerCreationData::Deserialize(*bytes) : std::nullopt;
  if (!creation) return CinderLog::LogError("Unable to deserialize creation data");
  // Other clients may try to create anything. But a person gets only one body, and only the room may create bots.
  const Actor owner = View()->Owner();
  const auto isAnother = [&](const Ref<PlayerController>& player) {
    return player.Get() != this && player->View()->Owner() == owner && !player->Object().IsEnding();
  };
  const bool isOneTooMany = creation->IsPlayer
                                ? std::ranges::any_of(Scenes::FindAll<PlayerController>(Which::All), isAnother)
                                : owner != Actor();
  if (isOneTooMany) return Object().DestroyNow();
  m_isPlayer = creation->IsPlayer;
  m_isCurrentPlayer = m_isPlayer && View()->IsMine();  // kept, since it has to stay true when the connection breaks
  Instantiated.Raise(*creation);
}

void PlayerController::Init(const game::PlayerInitializationData& data) {
  const Bytes bytes = data.Serialize(IsBotControl());
  IsBotControl() ? View()->Call<&PlayerController::InitBotRPC>(To::AllKept, bytes)
                 : View()->Call<&PlayerController::InitRPC>(To::AllKept, bytes);
}

void PlayerController::InitRPC(const Bytes& data) {
  BeginInitialization(game::PlayerInitializationData::Deserialize(data));
}
void PlayerController::InitBotRPC(const Bytes& data) {
  BeginInitialization(game::PlayerInitializationData::Deserialize(data, /*isBot=*/true));
}

void PlayerController::BeginInitialization(std::optional<game::PlayerInitializationData> data) {
  if (!data) return CinderLog::LogWarning("What player {0} begins with can't be read", View()->netId);
  if (m_initialization) return;
  m_data = std::move(*data);
  m_data.PlayerName = ShownName(m_data.PlayerName);
  Object().SetActive(true);  // a bot's body was switched off until now
  m_initialization = StartRoutine(Initialize());
}

// --- Into the battle

Routine PlayerController::Initialize() {
  co_await until([] { return Hub() && Mode(); });
  Object().name = Format("Player-{0}-{1}", NickName(), View()->netId);
  BuildModel();
  if (IsCurrentPlayer()) {
    PrepareLocalPlayer();
  } else if (IsControlable()) {
    PrepareBot();
  } else {
    View()->Call<&PlayerController::RequestHealth>(To::Controller);
  }
  co_await JoinScene();
  co_await PlayerComponent::InitializeAll(Object());
  co_await frames(2);
  TrySetInited();
  UpdateTeam();
  if (IsCurrentPlayer()) StartLocalPlayer();
  if (const auto kills = KillsController()) kills->PlayerKilled += {this, &PlayerController::OnPlayerKilled};
  co_await seconds(2);
  ShowEnemyGlow(*this, true);
  if (IsCurrentPlayer()) LocalPlayerData::DeleteSnapshot();
  Broadcaster::Raise(PlayerCreated{*this});
  if (IsCurrentPlayer() && Mode()->CurrentMode() == GameModeType::Art) OnlyWatch();
}

// Artists only look at bots: a camera takes the place of their player, so that nobody is in the way.
void PlayerController::OnlyWatch() {
  const SceneObject& eyes = *CameraInfo()->cameraTransform;
  SceneObject::Copy(*Resources::Load<SceneObject>("TestBotCamera"),
                    {.position = eyes.Position(), .rotation = eyes.Rotation()});
  Object().SetActive(false);
}

void PlayerController::BuildModel() {
  if (IsBotControl() && Profile().Adm() >= PlayerState::AdminAccess::Moderator) m_data.PlayerName += "_Bot";
  if (IsCurrentPlayer()) SceneObject::Copy(*m_cameraPrefab, {.parent = Object()}).SetSiblingIndex(0);
  m_model = std::make_unique<PlayerModel>();
  const bool saysHeIsMe = !IsCurrentPlayer() && m_data.sUserId == Profile().Id();
  m_model->ID = saysHeIsMe ? "" : m_data.sUserId;
  m_model->IsPlayer = m_isPlayer;
  m_model->IsLocal = IsCurrentPlayer();
  m_model->Team = EnumValue<Team>(m_data.Team).value_or(Team::none);
  m_model->PlayerNickname = NickName();
  m_model->Weapons = m_data.Weapons;
  m_model->PlayerTransform = Object();
  m_model->PhotonView = View();
  m_model->Controller = *this;
  m_model->PointsController = PointsController();
  m_model->CharacterController = Object().Find<engine::CharacterController>();
  if (const auto rig = CharacterInfo()) m_model->ShadowData = rig->shadowData;
  if (const auto camera = CameraInfo()) {
    m_model->CameraHolder = camera->cameraHolder;
    m_model->MainCamera = camera->mainCamera;
  }
}

void PlayerController::PrepareLocalPlayer() {
  Hub()->RespawnPlayer(*m_model);
  BeImmortalAfterSpawn();
  ControllersManager::Instance().AddController(this);
  ControllersManager::Instance().AddController(m_model->MainCamera);
  UpdatePlayerTeamState(*this);
  const PlayerContainer& preset = Hub()->PlayerPreset();
  const PlayerDynamicInfo& profile = Profile().PlayerDynamicInfo();
  SetFullHealth(preset.maxHp ? preset.maxHp : profile.Health, preset.maxArmor ? preset.maxArmor : profile.Armor);
  preset.PresetUpdated += {this, &PlayerController::OnPresetUpdated};
  SetAvatar(Profile().AvatarIndex());
  if (const auto place = Object().Find<PhotonTransformViewCustom>()) {
    place->SetTargetSync(CameraInfo()->cameraTransform);
  }
}

void PlayerController::OnPresetUpdated() {
  const PlayerContainer& preset = Hub()->PlayerPreset();
  const int hp = preset.maxHp ? preset.maxHp : Health().maxHp;
  const int armor = preset.maxArmor ? preset.maxArmor : Health().maxArmor;
  if (hp != Health().maxHp || armor != Health().maxArmor) SetFullHealth(hp, armor);
}

void PlayerController::PrepareBot() {
  Hub()->RespawnPlayer(*m_model);
  const PlayerContainer& preset = Hub()->PlayerPreset();
  const CS_BotDynamicInfo& info = m_data.DynamicInfo;
  SetFullHealth(preset.maxHp ? preset.maxHp : info.health, preset.maxArmor ? preset.maxArmor : info.armor);
  SetAvatar(info.avatar);
}

Routine PlayerController::JoinScene() {
  Hub()->OnTeamSelectedForLocalPlayer(By(this, [this] {
    Hub()->AddNewPlayer(*m_model);
    m_hasTeam = true;
  }));
  co_await until([this] { return m_hasTeam; });
}

void PlayerController::StartLocalPlayer() {
  Broadcaster::Raise(LocalPlayerArrived{});
  ListenToAidKit();
  if (const auto skin = SkinController()) skin->EnableThirdPersonRenderers(false);
  CharacterInfo()->EnableColliders(false);
  const auto connection = FindController<IConnectionController>();
  if (!connection) return;
  connection->OnDisconnected +=
      By(this, [this](DisconnectCause, const CS_ServerError*, bool) { LocalPlayerData::SavePlayerSnapshot(*this); });
  if (connection->WasRejoinedToPreviousMatch()) LocalPlayerData::RestoreFromCurrnetSnapshot(*this, false);
}

// --- Out of the battle

void PlayerController::PerformDestroy() {
  if (IsBotControl()) return View()->Call<&PlayerController::UnInitBotRPC>(To::All);
  View()->DestroyForAll();
}

void PlayerController::UnInitBotRPC() {
  if (!IsBotControl()) return;
  UnInit();
  View()->DestroyForAll();
}

void PlayerController::UnInit() {
  SetUnInited();
  ControllersManager& controllers = ControllersManager::Instance();
  controllers.RemoveController(this);
  if (!m_model) return;
  controllers.RemoveController(m_model->MainCamera);
  if (Hub()) Hub()->RemovePlayer(*m_model);
}

void PlayerController::OnDestroy() { UnInit(); }

void PlayerController::OnFrame() {
  if (IsInitialized()) Live();
}

// --- How others see the player

void PlayerController::SetAvatar(int index) {
  SetAvatarRPC(static_cast<std::int16_t>(index));
  View()->Call<&PlayerController::SetAvatarRPC>(To::OthersKept, static_cast<std::int16_t>(index));
}

void PlayerController::SetAvatarRPC(std::int16_t index) {
  m_avatarIndex = index;
  AvatarUpdated.Raise();
}

void PlayerController::OnPlayerChanged(RoomPlayer& player) {
  if (player.actor == View()->Owner() && IsInitialized()) UpdateTeam();
}

// A player who lies dead here shows its team only when it stands up.
void PlayerController::UpdateTeam() {
  if (Object().tag != PlayerTags::DEAD) UpdatePlayerTeamState(*this);
}

bool PlayerController::IsVisible(LayerMask layers) const {
  const Ref<Camera> camera = Hub() ? Hub()->MainCamera() : nullptr;
  return !IsCurrentPlayer() && camera && IsVisible(camera->Object().Position(), Physics::Endless, layers);
}

bool PlayerController::IsVisible(Vec3 from, float distance, LayerMask layers) const {
  return !(IsInvisible() && IsEnemy()) && IsSeenFrom(*this, from, distance, layers);
}

const PlayerController::AimPoints& PlayerController::FindAimPoints() {
  constexpr std::uint64_t Lasting = 5;  // frames
  const Ref<CharacterInfoModel> rig = CharacterInfo();
  if (!rig || Clock::Frame() < m_nextPoints) return m_cachedPoints;
  m_nextPoints = Clock::Frame() + Lasting;
  const Vec3 bottom = rig->bottomAimPoint->Position(), top = rig->topAimPoint->Position();
  const std::size_t head = m_cachedPoints.size() - 1;
  for (std::size_t i = 0; i < head; ++i) m_cachedPoints[i] = Lerp(bottom, top, float(i) / float(head));
  m_cachedPoints[head] = rig->headPoint->Position();
  return m_cachedPoints;
}

Ref<SceneObject> PlayerController::HeadPoint() const { return CharacterInfo() ? CharacterInfo()->headPoint : nullptr; }
Ref<IKAimController> PlayerController::IKAimController() const {
  return CharacterInfo() ? CharacterInfo()->iKAimController : nullptr;
}
Ref<PlayerAnimationEventsController> PlayerController::AnimationEventsController() const {
  return CharacterInfo() ? CharacterInfo()->animationEvents : nullptr;
}
Ref<SceneObject> PlayerController::M_TPVRoot() const {
  return CharacterInfo() ? CharacterInfo()->animatorTransform : nullptr;
}
Ref<SceneObject> PlayerController::M_FPVRoot() const { return CameraInfo() ? CameraInfo()->fpvRoot : nullptr; }
Ref<SceneObject> PlayerController::HeadBone() const { return CharacterInfo() ? CharacterInfo()->headBone : nullptr; }
Ref<Animator> PlayerController::PlayerAnimator() const {
  return CharacterInfo() ? CharacterInfo()->characterAnimator : nullptr;
}

void PlayerController::Save(LocalPlayerSnapshot& snapshot) const {
  snapshot.Position = Object().Position();
  snapshot.Health = Health().hp;
  snapshot.Armor = Health().armor;
}

void PlayerController::Restore(const LocalPlayerSnapshot& snapshot) {
  Object().SetPosition(snapshot.Position);
  RestoreHealth(snapshot.Health, snapshot.Armor);
}

void PlayerController::ListCalls(Calls& calls) {
  LivingPlayer::ListCalls(calls);
  calls.On<From::Controller, &PlayerController::InitRPC, &PlayerController::SetAvatarRPC>();
  calls.On<From::Master, &PlayerController::InitBotRPC, &PlayerController::UnInitBotRPC>();
}

static const Registered<PlayerController> registered;

}  // namespace game
