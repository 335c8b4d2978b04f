#include "engine/core/Engine.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/rendering/ISubResolutionRendering.h"

namespace game {

// Tints the edges of the picture while the local player uses an aid kit.
class VignetteHealingEffectController final : public BaseGameObject {
 public:
  void OnStart() override {
    const Ref<IGamePlayerController> player = Object().FindInParents<IGamePlayerController>();
    m_subResolutionRendering = Object().Find<ISubResolutionRendering>();
    if (!player || !player->IsCurrentPlayer() || !m_subResolutionRendering) return Destroy();
    m_startColor = m_subResolutionRendering->VignettingColor();
    m_startVignetting = m_subResolutionRendering->Vignetting();
    const Ref<IPlayerAbilityController> abilities = player->PlayerAbilityController();
    if (!abilities) return;
    abilities->ActiveAbilityUpdated += {this, &VignetteHealingEffectController::Follow};
    if (const Ref<IActiveAbilityController> ability = abilities->ActiveAbility()) Follow(*ability);
  }

 private:
  void Follow(IActiveAbilityController& ability) {
    const Ref<IPlayerHealingController> healing = ability.Object().Find<IPlayerHealingController>();
    if (healing == m_healing) return;
    m_healing = healing;
    if (!healing) return;
    healing->AidKitActivated += {this, [this](const AidKitContainer&) {
                                   m_flash.Stop();
                                   m_flash = StartRoutine(Flash());
                                 }};
  }

  Routine Flash() {
    const Ref<HealEffectContainer> preset = HealEffectContainer::Instance();
    for (float passed = 0; passed < preset->timeShowHeal; passed += Clock::FrameTime()) {
      const float weight = preset->curve.At(passed / preset->timeShowHeal);
      m_subResolutionRendering->SetVignettingColor(Lerp(m_startColor, preset->healColor, weight));
      m_subResolutionRendering->SetVignetting(Lerp(m_startVignetting, preset->healIntensity, weight));
      co_await nextFrame();
    }
    m_subResolutionRendering->SetVignettingColor(m_startColor);
    m_subResolutionRendering->SetVignetting(m_startVignetting);
  }

  Ref<ISubResolutionRendering> m_subResolutionRendering;
  Ref<IPlayerHealingController> m_healing;
  Color m_startColor;
  float m_startVignetting = 0;
  RoutineHandle m_flash;
};

static const Registered<VignetteHealingEffectController> registered;

}  // namespace game
