#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Physics.h"
#include "game/abilities/radar/RadarInstance.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/abilities/thrown/ThrowingAbilityController.h"
#include "game/audio/SoundController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

// A thrown marker, which flies after its target, or straight on without one.
class MarkerController final : public ThrowableObject {
 public:
  // Called on the thrower's client. `reached` is called when the marker arrives at its target.
  void Launch(Vec3 direction, Ref<NetObject> target, Delegate<> reached) {
    m_reachedTarget = std::move(reached);
    Object().Find<NetObject>()->Call<&MarkerController::MarkerControllerInitRPC>(
        To::All, Object().Position(), direction, target ? target->netId : -1);
  }

  void OnFrame() override {
    constexpr float Near = 2;    // metres from the target at which the marker arrives
    constexpr float Lost = 150;  // metres from the map's middle at which a marker without a target ends
    if (Destroyed() || m_defaultDirection == Vec3(0)) return;
    const float way = dynamic_cast<const MarkerAbilityContainer&>(*preset).speed * Clock::FrameTime();
    const Vec3 place = Object().Position();
    if (!m_currentTarget) {
      Object().SetPosition(place + m_defaultDirection * way);
      if (glm::length(place) > Lost) Destroy(/*isDelay=*/false);
      return;
    }
    Object().SetPosition(MoveTowards(place, m_currentTarget->Object().Position(), way));
    if (!IsLocal() || glm::distance(Object().Position(), m_currentTarget->Object().Position()) >= Near) return;
    Arrive();
  }

  void ListCalls(Calls& calls) override {
    ThrowableObject::ListCalls(calls);
    calls.On<From::Controller, &MarkerController::MarkerControllerInitRPC>();
  }

  static void Fields(auto&& field) {
    ThrowableObject::Fields(field);
    field(Names<&MarkerController::preset>);
  }

 private:
  void MarkerControllerInitRPC(Vec3 position, Vec3 direction, std::int32_t viewId) {
    Object().SetPosition(position);
    m_defaultDirection = Normalized(direction);
    if (viewId >= 0) m_currentTarget = NetObject::Find(viewId);
    Show();
  }

  // A marker that touches its target has arrived, even if OnFrame hasn't found it near enough yet.
  void OnLocalCollision(Collider& other) override {
    const bool isTarget = m_currentTarget && &other.Object().Root() == &m_currentTarget->Object();
    isTarget ? Arrive() : Destroy(/*isDelay=*/true);
  }

  void Arrive() {
    if (m_reachedTarget) m_reachedTarget();
    Destroy(/*isDelay=*/true);
  }

  void OnDestroyed() override {
    if (m_currentTarget) Object().Find<SoundController>()->LeaveSound("Impact", m_currentTarget->Object());
  }

  Ref<ActiveAbility> preset;
  Ref<NetObject> m_currentTarget;
  Vec3 m_defaultDirection{0};  // zero: the marker isn't launched
  Delegate<> m_reachedTarget;
};

// Marks the opponent in the middle of the view. Only one can be marked at a time.
class MarkerAbilityController final : public ThrowingAbilityController {
  const MarkerAbilityContainer& Marker() const { return PresetAs<MarkerAbilityContainer>(); }

  void PerformThrow(ThrowableObject& thrown, Vec3) override {
    const Ref<RadarInstance> target = GetTarget();
    dynamic_cast<MarkerController&>(thrown).Launch(CameraTransform().Forward(),
                                                   target ? target->Object().Find<NetObject>() : nullptr,
                                                   {this, [this, target] { Mark(target); }});
  }

  Ref<RadarInstance> GetTarget() const {
    const SceneObject& camera = CameraTransform();
    const LayerMask solid =
        Layers::GetLayerMasks({"Shootable", "Level"});  // leaves out the thrown marker, which is right before the eyes
    const auto scene = FindController<IBattleSceneController>();
    for (const Ref<PlayerModel>& enemy : scene->EnemyModels()) {
      if (enemy->Controller->IsDead()) continue;
      const auto isAimedAt = [&](const Ref<SceneObject>& part) {
        return part && Angle(part->Position() - camera.Position(), camera.Forward()) <= Marker().targetHitAngle;
      };
      if ((isAimedAt(enemy->PlayerTransform) || isAimedAt(enemy->Controller->HeadPoint())) &&
          enemy->Controller->IsVisible(camera.Position(), Physics::Endless, solid))
        return enemy->PlayerTransform->Find<RadarInstance>();
    }
    return nullptr;
  }

  void Mark(const Ref<RadarInstance>& target) {
    if (!target || !target->SetVisibleRequest(Marker().markLifetime)) return;
    if (m_currentInstance && m_currentInstance != target) m_currentInstance->SetInvisibleRequest();
    m_currentInstance = target;
  }

  Ref<RadarInstance> m_currentInstance;
};

const Registered<MarkerController> registered;
const Registered<MarkerAbilityController> ability;

}  // namespace
}  // namespace game
