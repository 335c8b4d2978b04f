#pragma once
#include <string>
#include <string_view>
#include "engine/animation/Animator.h"
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// Tells of the states that an animator enters and leaves.
class AnimatorStateEvent : public StateBehaviour {
 public:
  Event<const StateInfo&> StateEntered, StateExited;
  void OnStateEnter(const StateInfo& state) override { StateEntered.Raise(state); }
  void OnStateExit(const StateInfo& state) override { StateExited.Raise(state); }
};

// Hears what the clips of a character call.
class PlayerAnimationEventsController : public Component {
 public:
  Event<int> FootStep;  // leg
  Event<const std::string&> OnMakeSound;
};

struct AnimatorExtentions {  // do nothing while the animator is off
  static void SetTriggerWithCheck(Ref<Animator>, std::string_view name);
  static void SetBoolWithCheck(Ref<Animator>, std::string_view name, bool);
  static void SetFloatWithCheck(Ref<Animator>, std::string_view name, float);
};

}  // namespace game
