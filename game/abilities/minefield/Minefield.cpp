#include "game/abilities/minefield/Minefield.h"

#include <algorithm>

#include "game/abilities/minefield/Landmine.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/Claims.h"

namespace game {
namespace {

constexpr float Reach = 20;    // metres down to the ground, and from the eye
constexpr float Longest = 60;  // seconds until it is known who has laid them

Ref<IBattleSceneController> Scene() { return FindController<IBattleSceneController>(); }
LayerMask Ground() { return Layers::Mask({"PlayerCollisionLayer"}); }

}  // namespace

void Minefield::OnCreate() {
  for (const Ref<Landmine>& mine : m_landmines) mine->Deactivate();
}

void Minefield::SpawnMines(const MinefieldAbilityContainer& preset, Vec3 eye) {
  StartRoutine(Lay(preset.minefieldSettings, eye.y + preset.maxHeightDiff, eye));
}

// A mine each frame: their rays cost something.
Routine Minefield::Lay(MinefieldSettings settings, float highest, Vec3 eye) {
  const double now = Room::Current().Time();
  MinefieldData data{.OwnerId = Object().Find<NetObject>()->Owner().number,
                     .ActivationTime = float(now + settings.activationTime),
                     .ActivationRadius = settings.activationRadius,
                     .DestructionTime = float(now + settings.duration),
                     .Damage = settings.damage,
                     .Health = settings.health};
  for (const Vec3 slot : m_minePositions) {
    if (const auto place = FindPlace(Object().ToWorld(slot), highest, eye)) data.MinePositions.push_back(*place);
    co_await nextFrame();
  }
  Object().Find<NetObject>()->Call<&Minefield::InitMinefield>(To::AllKept, data.Serialize());
}

// On the ground, and with nothing between it and the eye.
std::optional<Vec3> Minefield::FindPlace(Vec3 slot, float highest, Vec3 eye) const {
  constexpr float Near = 0.7f;
  const auto ground = Physics::Cast({{slot.x, eye.y, slot.z}, {0, -1, 0}}, Reach, Ground());
  if (!ground || ground->point.y > highest) return std::nullopt;
  const auto seen = Physics::Cast({eye, ground->point - eye}, Reach, Ground());
  if (seen && glm::distance(seen->point, ground->point) >= Near) return std::nullopt;
  return ground->point;
}

void Minefield::ListCalls(Calls& calls) {
  calls.On<From::Controller, &Minefield::InitMinefield>();
  calls.On<From::Anybody, &Minefield::AskForMines>();
  calls.On<From::Master, &Minefield::TellMines>();
}

void Minefield::InitMinefield(const Bytes& serializedData, const Caller& caller) {
  const auto data = MinefieldData::Deserialize(serializedData);
  if (!data || m_data) return;
  m_data = data;
  m_data->DestructionTime = static_cast<float>(Room::Current().Time()) + Longest;
  StartRoutine(Appear(caller, /*isNews=*/bool(PlayerOf(caller))));
}

// Whoever comes later hears of the mines before he knows who laid them, and who may be anywhere by then. The master has
// seen him lay them, and which have gone off since.
Routine Minefield::Appear(Caller layer, bool isNews) {
  Ref<IGamePlayerController> owner;
  co_await until([&] { return bool(owner = PlayerOf(layer)); });
  if (!Correct(*owner, layer)) co_return;
  if (!isNews) {
    Object().Find<NetObject>()->Call<&Minefield::AskForMines>(To::Master);
    co_await until([this] { return bool(m_lying); });
  }
  if (!owner->IsCurrentPlayer()) EmptyHandOf(*owner);
  for (std::size_t i = 0; i < std::min(m_landmines.size(), m_data->MinePositions.size()); ++i) {
    const Vec3 place = m_data->MinePositions[i];
    const bool lies = isNews ? IsNear(*owner, place, Reach) : std::ranges::count(*m_lying, static_cast<int>(i)) > 0;
    if (lies) m_landmines[i]->Place(place, owner->IsEnemy());
  }
  co_await until([this] { return Room::Current().Time() >= m_data->ActivationTime; });
  for (const Ref<Landmine>& mine : m_landmines)
    if (mine->IsUsed()) mine->Activate(m_data->Health);
}

void Minefield::AskForMines(const Caller& newcomer) {
  const Ref<RoomPlayer> asking = Room::Current().Player(newcomer.player);
  std::vector<std::int32_t> lying;
  for (std::int32_t i = 0; const Ref<Landmine>& mine : m_landmines) {
    if (mine->IsUsed()) lying.push_back(i);
    ++i;
  }
  if (asking && Room::Current().IsMaster()) Object().Find<NetObject>()->Call<&Minefield::TellMines>(*asking, lying);
}

// Where they lie is its owner's word; all else is in our own data. False: he can't have laid them.
bool Minefield::Correct(const IGamePlayerController& owner, const Caller& layer) {
  const auto* ability = AbilityOf<MinefieldAbilityContainer>(owner);
  if (!ability || !IsUsing(owner, layer.time)) return false;
  const MinefieldSettings& settings = ability->minefieldSettings;
  const auto laidAt = static_cast<float>(layer.time);
  m_data = {.OwnerId = layer.player.number,
            .ActivationTime = laidAt + settings.activationTime,
            .ActivationRadius = settings.activationRadius,
            .DestructionTime = laidAt + settings.duration,
            .Damage = settings.damage,
            .Health = settings.health,
            .MinePositions = std::vector(m_data->MinePositions)};
  return true;
}

void Minefield::OnFrame() {
  if (!m_data) return;
  if (Room::Current().Time() >= m_data->DestructionTime) return Object().Find<NetObject>()->DestroyForAll();
  Guard();
}

void Minefield::Guard() {
  const Ref<PlayerModel> me = Scene()->MyPlayer();
  if (!me || me->Controller->IsDead()) return;
  for (const Ref<Landmine>& mine : m_landmines) {
    if (!mine->IsInReach(me->PlayerTransform->Position(), m_data->ActivationRadius)) continue;
    HurtLocalPlayer(*mine);
    mine->Explode();
  }
}

void Minefield::HurtLocalPlayer(const Landmine& mine) const {
  PhotonMessages::SendDamageMessage(*Scene()->MyPlayer()->PhotonView, To::All,
                                    {.damage = m_data->Damage,
                                     .from = mine.Object().Position(),
                                     .slot = WeaponSlotType::Ability,
                                     .sender = {m_data->OwnerId}});
}

// The mines stand beside it in the scene.
void Minefield::OnDestroy() {
  for (const Ref<Landmine>& mine : m_landmines)
    if (mine) mine->Object().Destroy();
}

static const Registered<Minefield> registered;

}  // namespace game
