#include "engine/core/Engine.h"
#include "engine/physics/Collider.h"
#include "game/abilities/ActiveAbilityController.h"

namespace game {
namespace {

// Stuns everybody whom its trigger meets. The trigger is there for only one physics step.
class StunCone final : public BaseGameObject, public TriggerEnter {
 public:
  Ref<IGamePlayerController> owner;
  void OnTriggerEnter(Collider& other) override {
    const auto player = other.Object().FindInParents<IGamePlayerController>();
    if (player && player != owner) player->TryStun();
  }
};

// Stuns everybody close in front of the player, team-mates too.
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
    field(Names<&StunAbilityController::m_cone>);
  }

 private:
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    Object().SetActive(true);
    MakeSound("Use");
    ShowBurst(m_cone->Object());
    lastApplyTime = Clock::Now() + PresetAs<StunAbilityContainer>().duration;
    StartRoutine(Strike());
    return true;
  }
  Routine Strike() {
    co_await nextStep();
    EndApplyHandler();
    Object().SetActive(false);
  }

  Ref<StunCone> m_cone;
};

const Registered<StunAbilityController> registered;
const Registered<StunCone> registeredCone;

}  // namespace
}  // namespace game
