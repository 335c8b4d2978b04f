#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Widgets.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IGamePlayerController.h"

namespace game {
namespace {

struct AbilityButtonTheme {
  AbilityButtonThemeType theme = AbilityButtonThemeType::Blue;
  Ref<Sprite> fillSprite, activationBackground, animatedCircleSprite;
};

// Shows on the ability's button which ability the player has, and how far it is charged.
class AbilityFillButtonController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerAbilityController> abilities = localPlayer.PlayerAbilityController();
    abilities->ActiveAbilityUpdated += {this, &AbilityFillButtonController::UpdateGraphics};
    abilities->ActiveAbilityPointsUpdated += {this, &AbilityFillButtonController::UpdatePoints};
    if (const Ref<IActiveAbilityController> ability = abilities->ActiveAbility()) {
      UpdateGraphics(*ability);
      UpdatePoints(*ability);
    }
  }

  static void Fields(auto&& field) {
    using T = AbilityFillButtonController;
    field(Names<&T::m_icon, &T::m_button, &T::m_fillTexture, &T::m_additionalFillImages, &T::m_glowCanvasGroup,
                &T::m_glowStart, &T::m_animator, &T::m_circleAnimationThreshold, &T::m_fillImage,
                &T::m_activationBackground, &T::m_animatedCircle, &T::m_themes>);
  }

 private:
  void UpdateGraphics(IActiveAbilityController& ability) {
    m_button->interactable = ability.Available();
    m_icon->sprite = m_resourceManager->GetResource<Sprite>(ability.Preset().IconName());
    const auto* theme = FindBy(m_themes, ability.Preset().buttonTheme, &AbilityButtonTheme::theme);
    if (!theme) return;
    m_fillImage->overrideSprite = theme->fillSprite;
    m_activationBackground->overrideSprite = theme->activationBackground;
    m_animatedCircle->overrideSprite = theme->animatedCircleSprite;
  }
  void UpdatePoints(IActiveAbilityController& ability) {
    m_button->interactable = ability.Available();
    SetFillAmountRaw(ability.CurrentNormalizedPointsProgress());
  }
  // A full ability is shown by its glow, not by the ring.
  void SetFillAmountRaw(float amount) {
    m_fillTexture->SetFillAmount(Approximately(amount, 1) ? 0 : amount);
    for (const Ref<Image>& image : m_additionalFillImages) image->SetFillAmount(amount);
    m_glowCanvasGroup->SetAlpha(InverseLerp(m_glowStart, 1, amount));
    const float last = std::exchange(m_lastAmount, amount);
    if (amount >= m_circleAnimationThreshold && last < m_circleAnimationThreshold) m_animator->SetTrigger("show");
  }

  Ref<Image> m_icon, m_fillTexture, m_fillImage, m_activationBackground, m_animatedCircle;
  Ref<Button> m_button;
  std::vector<Ref<Image>> m_additionalFillImages;
  Ref<CanvasGroup> m_glowCanvasGroup;
  float m_glowStart = 0.8f, m_circleAnimationThreshold = 0.95f, m_lastAmount = 0;
  Ref<Animator> m_animator;
  std::vector<AbilityButtonTheme> m_themes;
  LazyInjection<IResourceManager> m_resourceManager;
};
const Registered<AbilityFillButtonController> registered;

}  // namespace
}  // namespace game
