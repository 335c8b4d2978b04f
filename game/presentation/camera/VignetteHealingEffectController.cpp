#include <algorithm>

#include "engine/core/Engine.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/rendering/ISubResolutionRendering.h"

namespace game {

// Tints the edges of the picture for a moment when the local player uses an aid kit or is hit.
class VignetteHealingEffectController final : public BaseGameObject {
 public:
  void OnStart() override {
    const Ref<IGamePlayerController> player = Object().FindInParents<IGamePlayerController>();
    m_subResolutionRendering = Object().Find<ISubResolutionRendering>();
    if (!player || !player->IsCurrentPlayer() || !m_subResolutionRendering) return Destroy();
    m_startColor = m_subResolutionRendering->VignettingColor();
    m_startVignetting = m_subResolutionRendering->Vignetting();
    if (DamageEffectsContainer::Instance()->enabled)
      player->LocalPlayerGetsDamage += {this, &VignetteHealingEffectController::Bleed};
    const Ref<IPlayerAbilityController> abilities = player->PlayerAbilityController();
    if (!abilities) return;
    abilities->ActiveAbilityUpdated += {this, &VignetteHealingEffectController::Follow};
    if (const Ref<IActiveAbilityController> ability = abilities->ActiveAbility()) Follow(*ability);
  }

 private:
  struct Tint {
    Color color;
    float intensity, seconds;
    const Curve& curve;
  };

  void Bleed() {
    const DamageEffectsContainer& preset = *DamageEffectsContainer::Instance();
    Show({preset.bloodColor, preset.bloodIntensity, preset.timeShowBlood, preset.curve});
  }

  void Heal() {
    const HealEffectContainer& preset = *HealEffectContainer::Instance();
    Show({preset.healColor, preset.healIntensity, preset.timeShowHeal, preset.curve});
  }

  void Follow(IActiveAbilityController& ability) {
    const Ref<IPlayerHealingController> healing = ability.Object().Find<IPlayerHealingController>();
    if (healing == m_healing) return;
    m_healing = healing;
    if (healing) healing->AidKitActivated += {this, &VignetteHealingEffectController::Heal};
  }

  void Show(const Tint& tint) {
    m_flash.Stop();
    m_flash = StartRoutine(Flash(tint));
  }

  // Starts from what is left of the last flash, or the picture would flicker under a rifle's hits.
  Routine Flash(Tint tint) {
    const float left = m_weight;
    for (float passed = 0; passed < tint.seconds; passed += Clock::FrameTime()) {
      const float part = passed / tint.seconds;
      Mix(tint, std::max(tint.curve.At(part), left * (1 - part)));
      co_await nextFrame();
    }
    Mix(tint, 0);
  }

  void Mix(const Tint& tint, float weight) {
    m_weight = weight;
    m_subResolutionRendering->SetVignettingColor(Lerp(m_startColor, tint.color, weight));
    m_subResolutionRendering->SetVignetting(Lerp(m_startVignetting, tint.intensity, weight));
  }

  Ref<ISubResolutionRendering> m_subResolutionRendering;
  Ref<IPlayerHealingController> m_healing;
  Color m_startColor;
  float m_startVignetting = 0;
  float m_weight = 0;  // how much of the tint is seen
  RoutineHandle m_flash;
};

static const Registered<VignetteHealingEffectController> registered;

}  // namespace game
