#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"

namespace engine {

struct AnimatorGraph;

// The states of an animator and the ways between them. Blanks separate the names in a list; a name that contains
// blanks stands in quotes: "'Speed Straight'=1".
struct AnimatorController : Asset {  // .controller
  struct Blend {                     // this clip plays alone when the parameters that State::blend names are x and y
    Ref<AnimationClip> clip;
    float x = 0, y = 0;
  };
  struct Transition {
    std::string to;
    std::string when;   // conditions that must all hold: Name, !Name, Name=2, Name#2 (differs), Name>0.1, Name<0.1
    float over = 0.1f;  // seconds that the transition takes
    float at = 0;       // possible only once this share of the clip has been played
  };
  struct State {
    std::string name;         // "Grenade/Throw": the state "Throw" of the machine "Grenade"
    Ref<AnimationClip> clip;  // none: shows the pose of the layers below; if there are none, the resting one
    std::string blend;        // instead of `clip`: names of one or two float parameters that mix `clips`
    std::vector<Blend> clips;
    float speed = 1;
    std::string speedBy;  // name of a float parameter that multiplies the speed
    std::string then;     // name of the state that follows when the clip has ended
    std::vector<Transition> go;

    static void Fields(auto&& field) {
      field(
          Names<&State::name, &State::blend, &State::clips, &State::speed, &State::speedBy, &State::then, &State::go>);
      field(Names<&State::clip>, Optional);
    }
  };
  struct Layer {
    std::string below;  // the layer moves only this bone and all below it; "": everything
    float weight = 1;
    std::vector<State> states;    // the first is the start
    std::vector<Transition> any;  // possible in every state; restarts the present one only by a trigger
  };

  std::string triggers, bools, ints, floats;  // names of parameters; "Speed=1" also gives the value at the start
  std::vector<Layer> layers;

  // If `base` is set, this controller is an override: it has the states of `base`, but plays other clips. `exchange`
  // lists these by the paths of the clips that they replace.
  Ref<AnimatorController> base;
  std::map<std::string, Ref<AnimationClip>> exchange;

  // Made by OnLoad. All overrides of a base share its graph; `used` are its clips, with `exchange` applied.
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
