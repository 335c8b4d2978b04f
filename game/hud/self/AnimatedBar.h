#pragma once
#include <functional>

#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/life/PlayerHealth.h"

namespace engine {
class Animator;
class CanvasGroup;
class Text;
}  // namespace engine

namespace game {

// A flash on a round bar, over the part that was just lost. It is turned to where the rest of the bar ends.
class HealthBarRadialEffect final : public Component {
 public:
  void Animate(float angle, float fill);  // angle: how full the bar is now, 0 to 1; fill: how full it was before

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = HealthBarRadialEffect;
    field(Names<&T::m_innerImage, &T::m_mask>, Optional);
    field(Names<&T::m_arc, &T::m_speed, &T::m_group, &T::m_invert, &T::m_animationCurve>);
  }

 private:
  Ref<SceneObject> m_innerImage;  // stays upright while the flash is turned
  Ref<Image> m_mask;
  float m_arc = 180;  // degrees that a full bar covers
  float m_speed = 1;  // flashes a second
  bool m_invert = false;
  Ref<CanvasGroup> m_group;
  Curve m_animationCurve;  // brightness during a flash, from 0 to 1
  float m_progress = 1;
};

// A bar for health or armour. What was just lost stays visible for a moment.
class AnimatedBarController : public Component {
 public:
  struct Values {
    Ref<IGamePlayerController> player;
    int PlayerHealth::*current, PlayerHealth::*most;
    std::function<bool()> mayFall = {};  // while it returns false, the lost part stays; unset: it always shrinks
  };
  struct BarColors {
    Color absentColor, fillColor;
  };

  void Init(Values values, bool isEnemy = false);
  void UpdateBar(bool animate);  // reads the player's values anew
  bool IsAtRest() const { return m_trail == m_value; }

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = AnimatedBarController;
    field(Names<&T::m_currentValueText, &T::m_iconAnimator, &T::m_particles, &T::m_optionalEffect>, Optional);
    field(Names<&T::m_actualFill, &T::m_absentBar, &T::m_parameterChangeSpeed, &T::m_additionalChangeSpeed,
                &T::m_diffBetweenBars, &T::m_friendColors, &T::m_enemyColors>);
  }

 protected:
  float Share(float value) const;
  int Get(int PlayerHealth::*part) const;

 private:
  void ShowTrail() { m_absentBar->SetFillAmount(Share(m_trail) - (IsAtRest() ? m_diffBetweenBars : 0)); }
  void ShowLoss();

  Ref<Text> m_currentValueText;
  Ref<Image> m_actualFill, m_absentBar;
  float m_parameterChangeSpeed = 0.01f;  // points by which the lost part shrinks in 1/60 s
  float m_additionalChangeSpeed = 0;     // for what earlier hits took, the speed above is divided by this; 0: it isn't
  float m_diffBetweenBars = 0.008f;      // at rest the lost part is this much shorter, so that its edge doesn't show
  BarColors m_friendColors, m_enemyColors;
  Ref<Animator> m_iconAnimator;  // plays "Play" with each loss
  Ref<Animator> m_particles;     // plays "Show" with each loss, at the end of what is left
  Ref<HealthBarRadialEffect> m_optionalEffect;

  Values m_values{};
  float m_value = -1, m_trail = -1;  // -1: nothing was shown yet
  float m_transitionalValue = -1;    // m_value before the last hit
};

// A health bar that also shines while the player is healed.
class AnimatedHealthBarController final : public AnimatedBarController {
 public:
  void SetHealing(bool healing) { m_isHealing = healing; }

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = AnimatedHealthBarController;
    AnimatedBarController::Fields(field);
    field(Names<&T::m_healthRestoreFill, &T::m_healingImage, &T::m_healingColor, &T::m_animationCurve>);
  }

 private:
  Ref<Image> m_healthRestoreFill, m_healingImage;
  Color m_healingColor;
  Curve m_animationCurve;  // one pulse, which takes a second
  bool m_isHealing = false;
  float m_glow = 0;
};

}  // namespace game
