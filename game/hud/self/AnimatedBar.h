#pragma once
#include <functional>

#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/life/PlayerHealth.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine

namespace game {

// A part of somebody's health. What is lost stays visible for a moment.
class AnimatedBarController : public Component {
 public:
  struct Values {
    Ref<IGamePlayerController> player;
    int PlayerHealth::*current, PlayerHealth::*most;
    std::function<bool()> mayFall = {};  // the lost part waits for it; none: never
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
    field(Names<&T::m_currentValueText, &T::m_iconAnimator>, Optional);
    field(Names<&T::m_actualFill, &T::m_absentBar, &T::m_parameterChangeSpeed, &T::m_friendColors, &T::m_enemyColors>);
  }

 protected:
  float Share(float value) const;
  int Get(int PlayerHealth::*part) const;

 private:
  Ref<Text> m_currentValueText;
  Ref<Image> m_actualFill, m_absentBar;
  float m_parameterChangeSpeed = 0.01f;  // of what is lost, in a sixtieth of a second
  BarColors m_friendColors, m_enemyColors;
  Ref<Animator> m_iconAnimator;  // "Play" with each loss

  Values m_values{};
  float m_value = -1, m_trail = -1;  // nothing is shown yet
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
