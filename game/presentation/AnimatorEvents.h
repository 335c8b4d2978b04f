#pragma once
#include <string>
#include <string_view>

#include "engine/animation/Animator.h"
#include "engine/assets/Record.h"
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
  Event<int> FootStep;  // 0: left, 1: right
  Event<const std::string&> OnMakeSound;

  void FootDustPlay(int leg);
  void MakeSound(std::string soundType) { OnMakeSound.Raise(soundType); }

  static void Fields(auto&& field) {
    using T = PlayerAnimationEventsController;
    field("FootDustPlay", &T::FootDustPlay);
    field("MakeSound", &T::MakeSound);
  }
};

struct AnimatorExtentions {  // do nothing while the animator is off
  static void SetTriggerWithCheck(Ref<Animator>, std::string_view name);
  static void SetBoolWithCheck(Ref<Animator>, std::string_view name, bool);
  static void SetFloatWithCheck(Ref<Animator>, std::string_view name, float);
};

}  // namespace game
