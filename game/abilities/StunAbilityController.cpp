#include "engine/core/Engine.h"
#include "engine/physics/Collider.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {
namespace {

// Stuns whom its trigger meets. It is there for one physics step only.
class StunCone final : public BaseGameObject, public TriggerEnter {
 public:
  Ref<IGamePlayerController> owner;
  void OnTriggerEnter(Collider& other) override {
    const auto player = other.Object().FindInParents<IGamePlayerController>();
    if (player && player != owner) player->TryStun();
  }
};

// Stuns everybody right before the player, team mates too.
class StunAbilityController final : public ActiveAbilityController {
 public:
  void Init(IGamePlayerController& owner) override {
    ActiveAbilityController::Init(owner);
    const auto& preset = PresetAs<StunAbilityContainer>();
    m_cone->owner = owner;
    m_cone->Object().SetLocalScale({2 * preset.radius, 2 * preset.radius, preset.length});
  }

  static void Fields(auto&& field) {
    ActiveAbilityController::Fields(field);
    field("cone", &StunAbilityController::m_cone);
    field("_effect", &StunAbilityController::m_effect);
  }

 private:
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    Object().SetActive(true);
    MakeSound("Use");
    ShowBurst();
    lastApplyTime = Clock::Now() + PresetAs<StunAbilityContainer>().duration;
    StartRoutine(Strike());
    return true;
  }
  // Of its own: the cone is gone before anybody sees it.
  void ShowBurst() const {
    constexpr float Seconds = 1;
    const SceneObject& cone = m_cone->Object();
    ObjectPool::Recycle(ObjectPool::Spawn(*m_effect, {.position = cone.Position(), .rotation = cone.Rotation()}),
                        Seconds);
  }
  Routine Strike() {
    co_await nextStep();
    EndApplyHandler();
    Object().SetActive(false);
  }

  Ref<StunCone> m_cone;
  Ref<SceneObject> m_effect;
};

const Registered<StunAbilityController> registered;
const Registered<StunCone> registeredCone;

}  // namespace
}  // namespace game
