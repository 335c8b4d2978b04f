#include "engine/animation/Animator.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/dome/ShieldDomeController.h"
#include "game/foundation/log/CinderLog.h"
#include "game/presentation/AnimationSyncController.h"

namespace game {

// Places a dome where the player stands. There is one of each player's at a time.
class ShieldDomeAbilityController final : public ActiveAbilityController {
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    const auto& preset = PresetAs<ShieldDomeAbilityContainer>();
    Object().SetActive(true);
    if (m_currentShieldController) m_currentShieldController->Remove();
    m_currentShieldController =
        ShieldDomeController::Create(preset.shieldPrefabName, Object().Position(),
                                     {.radius = preset.radius,
                                      .hitPoints = preset.hitPointsMod * static_cast<float>(Owner().Health().maxHp),
                                      .lifetime = preset.lifetime,
                                      .blockForEveryone = preset.blockForEveryone});
    if (!m_currentShieldController) {
      CinderLog::LogError("Unable to create ShieldDomeController");
      Object().SetActive(false);
      return false;
    }
    MakeSound("Use");
    if (const auto animations = Owner().AnimationSyncController())
      animations->SetAnimatorController(preset.animatorController);
    return true;
  }

  void OnUpdate() override {
    ActiveAbilityController::OnUpdate();
    if (!Object().IsActive() || Object().Find<Animator>()->State().time <= 0.99f) return;
    Object().SetActive(false);
    EndApplyHandler();
  }

  Ref<ShieldDomeController> m_currentShieldController;
};

static const Registered<ShieldDomeAbilityController> registered;

}  // namespace game
