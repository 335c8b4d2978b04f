#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

int NameHash(std::string_view name);  // of a state's name without its machine; never stored or sent
struct AnimationClip : Asset {        // .anim
  struct Channel {
    std::string object, what;
    std::vector<std::vector<float>> keys;
    bool straight = false;
  };
  struct Call {
    float time = 0;
    std::string method;
    Value argument;
  };
  float length = 0;
  bool loop = false;
  Vec2 move{0};
  float turn = 0;  // root motion: metres a second right and forward, degrees a second
  std::vector<Channel> channels;
  std::vector<Call> calls;
};
struct AnimatorController : Asset {  // .controller; see Data formats
  struct Blend {
    Ref<AnimationClip> clip;
    float x = 0, y = 0;
  };
  struct Transition {
    std::string to, when;
    float over = 0.1f, at = 0;
  };  // over: seconds; at: share of the clip that must have passed
  struct State {
    std::string name;
    Ref<AnimationClip> clip;
    std::string blend;
    std::vector<Blend> clips;
    float speed = 1;
    std::string speedBy, then;
    std::vector<Transition> go;
  };
  struct Layer {
    std::string below;
    float weight = 1;
    std::vector<State> states;
    std::vector<Transition> any;
  };
  std::string triggers, bools, ints, floats;
  std::vector<Layer> layers;
  Ref<AnimatorController> base;
  std::map<std::string, Ref<AnimationClip>> exchange;  // an override: base with other clips
};
struct StateInfo {
  int nameHash = 0;
  float length = 0, time = 0;
  bool loops = false;
};  // length: seconds; time: in lengths, runs on past 1
class StateBehaviour
    : public Component {  // beside an Animator; hears of the states and machines that it names (rule 22)
 public:
  std::vector<std::string> states;
  virtual void OnStateEnter(const StateInfo&) {}
  virtual void OnStateExit(const StateInfo&) {}
};
class Animator : public Component {
 public:
  bool rootMotion = false, reportMissing = true;
  float speed = 1;
  void SetController(Ref<AnimatorController>);
  Ref<AnimatorController> Controller() const;
  void SetTrigger(std::string_view);
  void ResetTrigger(std::string_view);  // stays set until a transition uses it
  void SetBool(std::string_view, bool);
  void SetInt(std::string_view, int);
  void SetFloat(std::string_view, float);
  void SetFloat(std::string_view, float target, float dampTime, float dt);  // goes 1 − e^(−dt ÷ dampTime) of the way
  float GetFloat(std::string_view) const;
  bool HasParameter(std::string_view) const;
  StateInfo State(int layer = 0) const;
  bool InTransition(int layer = 0) const;
  bool HasState(std::string_view, int layer = 0) const;
  void Play(std::string_view state, int layer = 0, float time = 0);    // also the state it is in
  void CrossFade(std::string_view state, float share, int layer = 0);  // over that share of the present state's length
  std::optional<float> ClipLength(std::string_view clip) const;        // by the clip's file name: "open"
  void Evaluate(float dt);  // now; 0: a trigger just set takes effect before drawing
  void Rebind();            // as new: first states, declared parameters, resting pose; finds its objects again
};

}  // namespace engine
