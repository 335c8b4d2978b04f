#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"

namespace engine {

struct AnimatorGraph;

// The states of an animator and the ways between them. Names stand in lists with blanks between; one
// that has blanks itself stands in quotes: "'Speed Straight'=1".
struct AnimatorController : Asset {  // .controller
  struct Blend {                     // a clip at its place among the values of the state's parameters
    Ref<AnimationClip> clip;
    float x = 0, y = 0;
  };
  struct Transition {
    std::string to;
    std::string when;   // all must hold: Name, !Name, Name=2, Name#2 (differs), Name>0.1, Name<0.1
    float over = 0.1f;  // seconds
    float at = 0;       // share of the clip that must have passed
  };
  struct State {
    std::string name;         // "Grenade/Throw": the state "Throw" of the machine "Grenade"
    Ref<AnimationClip> clip;  // none: it leaves everything at rest, or to the layers below
    std::string blend;        // instead of `clip`: one or two floats that mix `clips`
    std::vector<Blend> clips;
    float speed = 1;
    std::string speedBy;  // a float that multiplies the speed
    std::string then;     // where it goes when the clip has ended
    std::vector<Transition> go;

    static void Fields(auto&& field) {
      field(
          Names<&State::name, &State::blend, &State::clips, &State::speed, &State::speedBy, &State::then, &State::go>);
      field(Names<&State::clip>, Optional);
    }
  };
  struct Layer {
    std::string below;  // the bone that it moves, with all that hangs on it; "": everything
    float weight = 1;
    std::vector<State> states;    // the first is the start
    std::vector<Transition> any;  // from every state; to the present one only by a trigger
  };

  std::string triggers, bools, ints, floats;  // "Speed=1": its value at the start
  std::vector<Layer> layers;

  // An override: the graph of `base`, with other clips in place of those named by their paths.
  Ref<AnimatorController> base;
  std::map<std::string, Ref<AnimationClip>> exchange;

  // Made by OnLoad. All overrides of a base share its graph; `used` are the graph's clips as this controller has them.
  std::shared_ptr<const AnimatorGraph> graph;
  std::vector<Ref<AnimationClip>> used;
  void OnLoad() override;

  static void Fields(auto&& field) {
    using Self = AnimatorController;
    field(Names<&Self::triggers, &Self::bools, &Self::ints, &Self::floats, &Self::layers, &Self::exchange>);
    field(Names<&Self::base>, Optional);
  }
};

}  // namespace engine
