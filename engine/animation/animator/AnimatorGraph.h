#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

struct AnimatorController;

enum class ParameterKind : std::uint8_t { Trigger, Bool, Int, Float };

// A controller with all names resolved to indices; -1 stands for none.
struct AnimatorGraph {
  struct Parameter {
    std::string name;
    ParameterKind kind;
    float start;
  };
  enum class Test : std::uint8_t { Set, NotSet, Equals, Differs, Above, Below };
  struct Condition {
    int parameter;
    Test test;
    float value;
  };
  struct Transition {
    int to;
    std::vector<Condition> when;
    float over, at;
    bool hasTrigger;
  };
  struct Clip {
    int clip;
    Vec2 place;
  };
  struct State {
    std::string name, machine;
    int nameHash;
    std::vector<Clip> clips;
    int blendX, blendY, speedBy;
    float speed;
    std::vector<Transition> go;  // AnimatorController's State::then becomes the last one
  };
  struct Layer {
    std::string below;
    float weight;
    std::vector<State> states;
    std::vector<Transition> any;

    int Find(std::string_view state) const;  // "Throw" or "Grenade/Throw"
  };

  std::vector<Parameter> parameters;  // sorted by name
  std::vector<std::string> clipPaths;
  std::vector<Layer> layers;

  int Find(std::string_view parameter) const;
};

// Also fills the controller's `used` with its clips; the graph refers to them by index. Leaves out faulty parts, with
// error lines.
AnimatorGraph BuildGraph(AnimatorController& controller);

}  // namespace engine
