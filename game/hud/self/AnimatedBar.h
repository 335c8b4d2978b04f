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

// The part of a bar that was just lost, as a flash on an arc. It turns to where the rest ends.
class HealthBarRadialEffect final : public Component {
 public:
  void Animate(float angle, float fill);  // what is left and what was there, of a full bar

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = HealthBarRadialEffect;
    field(Names<&T::m_innerImage, &T::m_mask>, Optional);
    field(Names<&T::m_arc, &T::m_speed, &T::m_group, &T::m_invert, &T::m_animationCurve>);
  }

 private:
  Ref<SceneObject> m_innerImage;  // stays upright
  Ref<Image> m_mask;
  float m_arc = 180;  // degrees of a full bar
  float m_speed = 1;  // flashes a second
  bool m_invert = false;
  Ref<CanvasGroup> m_group;
  Curve m_animationCurve;  // how bright, from 0 to 1
  float m_progress = 1;
};

// A part of somebody's health. What is lost stays visible for a moment.
class AnimatedBarController : public Component {
 public:
  struct Values {
    Ref<IGamePlayerController> player;
    int PlayerHealth::*current, PlayerHealth::*most;
    std::function<bool()> mayFall = {};  // while it is false the lost part stays; none: it never waits
  };
  struct BarColors {
    Color absentColor, fillColor;
  };

  void Init(Values values, bool isEnemy = false);
  void UpdateBar(bool animate);  // reads the values anew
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
  float m_additionalChangeSpeed = 0;     // what earlier hits took goes in this share of that time; 0: no faster
  float m_diffBetweenBars = 0.008f;      // by which the lost part ends before the rest: no edge of it shows
  BarColors m_friendColors, m_enemyColors;
  Ref<Animator> m_iconAnimator;  // "Play" with each loss
  Ref<Animator> m_particles;     // "Show" with each loss, where the rest ends
  Ref<HealthBarRadialEffect> m_optionalEffect;

  Values m_values{};
  float m_value = -1, m_trail = -1;  // nothing is shown yet
  float m_transitionalValue = -1;    // m_value before the last hit
};

// Also shines while one is healed.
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
  Curve m_animationCurve;  // one pulse, of a second
  bool m_isHealing = false;
  float m_glow = 0;
};

}  // namespace game
