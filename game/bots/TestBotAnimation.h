#pragma once
#include "engine/animation/Animator.h"
#include "engine/assets/Record.h"
#include "engine/core/Routine.h"
#include "game/foundation/Game.h"

namespace game {

// Shows a movement of a model, a second after a developer has chosen it in the console:
// "edit component TestBotAnimation type Run".
class TestBotAnimation final : public Component {
 public:
  enum class AnimationType {
    Idle,
    Run,
    Straif,
    RunStraif,
    Hit,
    HitLeft,
    HitRight,
    Reloading,
    Death,
    Shoot,
    AimShoot,
    ThrowGrenade,
    Dash,
    Jump,
    Sliding,
    SlidingWithSpeed,
    KnifeAttack
  };
  AnimationType type = AnimationType::Idle;
  bool loopAnimaton = false;
  float loopTimer = 5;  // seconds from one start of the movement to the next

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = TestBotAnimation;
    field(Names<&T::type, &T::loopAnimaton, &T::loopTimer>);
  }

 private:
  Routine ChangeAnimationState();

  AnimationType m_prevType = AnimationType::Idle;
  RoutineHandle m_change;
};

}  // namespace game
