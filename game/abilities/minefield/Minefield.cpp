#include <algorithm>
#include <optional>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Physics.h"
#include "game/abilities/minefield/Landmine.h"
#include "game/abilities/minefield/MinefieldData.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/abilities/thrown/ThrowingAbilityController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/Claims.h"

namespace game {
namespace {

constexpr float Reach = 20;    // metres that a mine may be from the eye
constexpr float Longest = 60;  // seconds after which mines whose owner is still unknown disappear

Ref<IBattleSceneController> Scene() { return FindController<IBattleSceneController>(); }
LayerMask Ground() { return Layers::GetLayerMasks({"PlayerCollisionLayer"}); }

MinefieldData DataOf(const MinefieldSettings& settings, Actor owner, double laidAt) {
  return {.OwnerId = owner.number,
          .ActivationTime = static_cast<float>(laidAt + settings.activationTime),
          .ActivationRadius = settings.activationRadius,
          .DestructionTime = static_cast<float>(laidAt + settings.duration),
          .Damage = settings.damage,
          .Health = settings.health};
}

// Mines on the ground around this object. The owner's client finds places for them; each client sets off those that its
// own player comes near.
class Minefield final : public BaseGameObject, public NetCalls {
 public:
  // Called on the owner's client.
  void SpawnMines(const MinefieldAbilityContainer& preset, Vec3 eye) {
    StartRoutine(Lay(preset.minefieldSettings, eye.y + preset.maxHeightDiff, eye));
  }

  void OnCreate() override {
    for (const Ref<Landmine>& mine : m_landmines) mine->Deactivate();
  }

  void OnFrame() override {
    if (!m_data) return;
    if (Room::Current().Time() >= m_data->DestructionTime) return Object().Find<NetObject>()->DestroyForAll();
    Guard();
  }

  // Landmine::Place has moved the mines to the scene's root, so they don't end with this object.
  void OnDestroy() override {
    for (const Ref<Landmine>& mine : m_landmines)
      if (mine) mine->Object().Destroy();
  }

  void ListCalls(Calls& calls) override {
    calls.On<From::Controller, &Minefield::InitMinefield>();
    calls.On<From::Anybody, &Minefield::AskForMines>();
    calls.On<From::Master, &Minefield::TellMines>();
  }

  static void Fields(auto&& field) { field(Names<&Minefield::m_landmines, &Minefield::m_minePositions>); }

 private:
  // Places one mine in each frame, since the rays for it take time.
  Routine Lay(MinefieldSettings settings, float highest, Vec3 eye) {
    MinefieldData data = DataOf(settings, Object().Find<NetObject>()->Owner(), Room::Current().Time());
    for (const Vec3 slot : m_minePositions) {
      if (const auto place = FindPlace(Object().ToWorld(slot), highest, eye)) data.MinePositions.push_back(*place);
      co_await nextFrame();
    }
    Object().Find<NetObject>()->Call<&Minefield::InitMinefield>(To::AllKept, data.Serialize());
  }

  // A place on the ground that can be seen from the eye.
  std::optional<Vec3> FindPlace(Vec3 slot, float highest, Vec3 eye) const {
    constexpr float Near = 0.7f;
    const auto ground = Physics::Cast({{slot.x, eye.y, slot.z}, {0, -1, 0}}, Reach, Ground());
    if (!ground || ground->point.y > highest) return std::nullopt;
    const auto seen = Physics::Cast({eye, ground->point - eye}, Reach, Ground());
    if (seen && glm::distance(seen->point, ground->point) >= Near) return std::nullopt;
    return ground->point;
  }

  void InitMinefield(const Bytes& serializedData, const Caller& caller) {
    const auto data = MinefieldData::Deserialize(serializedData);
    if (!data || m_data) return;
    m_data = data;
    m_data->DestructionTime = static_cast<float>(Room::Current().Time()) + Longest;
    StartRoutine(Appear(caller, /*isNews=*/bool(PlayerOf(caller.player))));
  }

  // Takes the places from the owner's client, and all else from this client's own data. False: the owner can't have
  // laid any mines just now.
  bool Correct(const IGamePlayerController& owner, const Caller& layer) {
    const auto* ability = AbilityOf<MinefieldAbilityContainer>(owner);
    if (!ability || !AdmitUse(owner, layer.time)) return false;
    MinefieldData data = DataOf(ability->minefieldSettings, layer.player, layer.time);
    data.MinePositions = m_data->MinePositions;
    m_data = data;
    return true;
  }

  // `isNews`: the mines have just been laid, and only those near their owner count. A client that came later can't
  // check this, since the owner may be far away by now. It asks the master instead which mines still lie there.
  Routine Appear(Caller layer, bool isNews) {
    Ref<IGamePlayerController> owner;
    co_await until([&] { return bool(owner = PlayerOf(layer.player)); });
    if (!Correct(*owner, layer)) co_return;
    while (!isNews && !m_lying) {
      constexpr double Patience = 2;  // seconds until this client asks again, perhaps a new master
      Object().Find<NetObject>()->Call<&Minefield::AskForMines>(To::Master);
      co_await until([this, latest = Clock::Now() + Patience] { return m_lying || Clock::Now() > latest; });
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

  void AskForMines(const Caller& newcomer) {
    const Ref<RoomPlayer> asking = Room::Current().Player(newcomer.player);
    std::vector<std::int32_t> lying;
    for (std::int32_t i = 0; const Ref<Landmine>& mine : m_landmines) {
      if (mine->IsUsed()) lying.push_back(i);
      ++i;
    }
    if (asking && Room::Current().IsMaster()) Object().Find<NetObject>()->Call<&Minefield::TellMines>(*asking, lying);
  }

  void TellMines(const std::vector<std::int32_t>& lying) { m_lying = lying; }

  void Guard() {
    const Ref<PlayerModel> me = Scene()->MyPlayer();
    if (!me || me->Controller->IsDead()) return;
    for (const Ref<Landmine>& mine : m_landmines) {
      if (!mine->IsInReach(me->PlayerTransform->Position(), m_data->ActivationRadius)) continue;
      HurtLocalPlayer(*mine);
      mine->Explode();
    }
  }

  void HurtLocalPlayer(const Landmine& mine) const {
    PhotonMessages::SendDamageMessage(*Scene()->MyPlayer()->PhotonView, To::All,
                                      {.damage = m_data->Damage,
                                       .from = mine.Object().Position(),
                                       .slot = WeaponSlotType::Ability,
                                       .sender = {m_data->OwnerId}});
  }

  std::vector<Ref<Landmine>> m_landmines;
  std::vector<Vec3> m_minePositions;    // where mines may lie, relative to this object
  std::optional<MinefieldData> m_data;  // empty: the owner hasn't told yet where the mines lie
  // Indices of the mines that haven't gone off, as the master has told them to this client.
  std::optional<std::vector<std::int32_t>> m_lying;
};

// Lays a minefield at the player's feet. If there is no ground below, the use is lost.
class MinefieldAbilityController final : public ThrowingAbilityController {
  float TimeToAttack() const override { return PresetAs<MinefieldAbilityContainer>().finishTime; }

  void Throw() override {
    const auto& preset = PresetAs<MinefieldAbilityContainer>();
    const Vec3 eye = CameraTransform().Position();
    const auto ground = Physics::Cast({eye, {0, -1, 0}}, Reach, Ground());
    if (!ground) return;
    const Quat heading = FromEuler({0, ToEuler(CameraTransform().Rotation()).y, 0});
    const Ref<SceneObject> field = NetObject::Create(preset.minefieldPrefabName, ground->point, heading);
    if (field) field->Find<Minefield>()->SpawnMines(preset, eye);
  }
};

const Registered<Minefield> registered;
const Registered<MinefieldAbilityController> ability;

}  // namespace
}  // namespace game
