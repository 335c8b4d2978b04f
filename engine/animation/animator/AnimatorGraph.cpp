/*
 * Turns a controller, whose states, parameters and clips refer to each other by name, into a graph
 * that refers to them by index. Builder adds and sorts the parameters first, then makes a layer's
 * states, and then the transitions between them, since each step looks up indices that the earlier
 * ones have fixed. Faulty parts are logged, and the rest is still built. A loaded controller
 * either builds its own graph or, if it has a base, shares the base's graph and exchanges clips in
 * its own copy of the list.
 */
#include "engine/animation/animator/AnimatorGraph.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/core/PlainText.h"

namespace engine {

// The first match wins: "Throw" finds the first state of that name in whatever machine,
// "Grenade/Throw" only one in the machine "Grenade".
int AnimatorGraph::Layer::Find(std::string_view state) const {
  for (std::size_t i = 0; i < states.size(); ++i) {
    const State& candidate = states[i];
    if (candidate.name == state) return static_cast<int>(i);
    if (!candidate.machine.empty() && candidate.machine + "/" + candidate.name == state) return static_cast<int>(i);
  }
  return -1;
}

// A binary search, so it's right only once Build has sorted the parameters.
int AnimatorGraph::Find(std::string_view parameter) const {
  const auto found = std::ranges::lower_bound(parameters, parameter, {}, &Parameter::name);
  return found != parameters.end() && found->name == parameter ? static_cast<int>(found - parameters.begin()) : -1;
}

namespace {

using Graph = AnimatorGraph;

// Names that have blanks stand in quotes.
std::vector<std::string> Words(std::string_view text) { return WordsIn(text, '\''); }

class Builder {
 public:
  explicit Builder(AnimatorController& from) : m_from(from) { m_from.used.clear(); }

  Graph Build() {
    AddParameters(m_from.triggers, ParameterKind::Trigger);
    AddParameters(m_from.bools, ParameterKind::Bool);
    AddParameters(m_from.ints, ParameterKind::Int);
    AddParameters(m_from.floats, ParameterKind::Float);
    // Must come before the layers: their states and conditions keep indices into this order.
    std::ranges::sort(m_graph.parameters, {}, &Graph::Parameter::name);
    for (const AnimatorController::Layer& layer : m_from.layers) AddLayer(layer);
    return std::move(m_graph);
  }

 private:
  void Complain(std::string_view what, std::string_view name) const {
    Log::Error(m_from.path + ": " + std::string(what) + " \"" + std::string(name) + "\"");
  }

  void AddParameters(std::string_view names, ParameterKind kind) {
    for (const std::string& word : Words(names)) {
      const std::size_t sign = word.find('=');
      // "speed=1.5" starts at 1.5 and a plain "speed" at 0. So does one whose number can't be
      // read, after the error.
      const auto start = sign == word.npos ? 0 : ReadNumber<float>(word.substr(sign + 1));
      if (!start) Complain("no number in", word);
      m_graph.parameters.push_back({word.substr(0, sign), kind, start.value_or(0)});
    }
  }

  int Parameter(std::string_view name) const {
    const int index = m_graph.Find(name);
    if (index < 0) Complain("undeclared parameter", name);
    return index;
  }

  // Gives each clip one index, however many states use it. `used` and `clipPaths` grow together,
  // and OnLoad relies on that to exchange clips by path.
  int Clip(Ref<AnimationClip> clip) {
    const auto found = std::ranges::find(m_from.used, clip);
    if (found != m_from.used.end()) return static_cast<int>(found - m_from.used.begin());
    m_from.used.push_back(clip);
    m_graph.clipPaths.push_back(clip->path);
    return static_cast<int>(m_from.used.size()) - 1;
  }

  void AddLayer(const AnimatorController::Layer& from) {
    if (from.states.empty()) return Complain("no states in the layer below", from.below);
    Graph::Layer& layer = m_graph.layers.emplace_back();
    layer.below = from.below;
    layer.weight = std::clamp(from.weight, 0.0f, 1.0f);
    for (const AnimatorController::State& state : from.states) layer.states.push_back(MakeState(state));
    // Only now can all targets be found.
    for (std::size_t i = 0; i < from.states.size(); ++i) {
      AddTransitions(layer, from.states[i].go, layer.states[i].go);
      if (from.states[i].then.empty()) continue;
      // `then` has no conditions and opens once the clip has played through. It goes last, so the
      // state's other transitions are tried before it.
      AddTransitions(layer, {{.to = from.states[i].then, .at = 1}}, layer.states[i].go);
    }
    AddTransitions(layer, from.any, layer.any);
  }

  Graph::State MakeState(const AnimatorController::State& from) {
    // "A/B/C" becomes the state "C" of the machine "A/B".
    const std::size_t slash = from.name.rfind('/');
    Graph::State state{.blendX = -1, .blendY = -1, .speedBy = -1, .speed = from.speed};
    state.name = slash == from.name.npos ? from.name : from.name.substr(slash + 1);
    state.machine = slash == from.name.npos ? "" : from.name.substr(0, slash);
    state.nameHash = NameHash(state.name);
    if (!from.speedBy.empty()) state.speedBy = Parameter(from.speedBy);
    const std::vector<std::string> blend = Words(from.blend);
    if (blend.size() > 0) state.blendX = Parameter(blend[0]);
    if (blend.size() > 1) state.blendY = Parameter(blend[1]);
    // Without blend parameters this is the only clip, and `from.clips` is ignored; with them it
    // sits at the origin.
    if (from.clip) state.clips.push_back({Clip(from.clip), Vec2(0)});
    if (blend.empty()) return state;
    for (const AnimatorController::Blend& entry : from.clips) {
      // With one parameter y is dropped, so entries that differ only in y collide.
      const Vec2 place{entry.x, blend.size() > 1 ? entry.y : 0};
      // AnimatorRun::Weigh divides by the squared distance between places, which must not be 0.
      const bool isTaken = std::ranges::any_of(state.clips, [&](const Graph::Clip& c) { return c.place == place; });
      if (isTaken) Complain("two clips at one place in", from.name);
      if (entry.clip && !isTaken) state.clips.push_back({Clip(entry.clip), place});
    }
    return state;
  }

  void AddTransitions(const Graph::Layer& layer, const std::vector<AnimatorController::Transition>& from,
                      std::vector<Graph::Transition>& into) const {
    for (const AnimatorController::Transition& transition : from) {
      Graph::Transition made{.to = layer.Find(transition.to), .over = transition.over, .at = transition.at};
      if (made.to < 0) Complain("transition to an unknown state", transition.to);
      // One bad condition drops the whole transition, which would open too easily without it.
      if (made.to >= 0 && ReadConditions(transition.when, made)) into.push_back(std::move(made));
    }
  }

  bool ReadConditions(std::string_view when, Graph::Transition& into) const {
    for (const std::string& word : Words(when)) {
      const std::optional<Graph::Condition> condition = ReadCondition(word);
      if (!condition) return false;
      into.when.push_back(*condition);
      // Lets a transition from any state enter the state that is already running.
      into.hasTrigger |= m_graph.parameters[condition->parameter].kind == ParameterKind::Trigger;
    }
    return true;
  }

  // Reads "ammo>0" as Above with the value 0, "!armed" as NotSet and "armed" as Set.
  std::optional<Graph::Condition> ReadCondition(std::string_view word) const {
    constexpr std::string_view signs = "=#><";
    // In the order of `signs`, whose positions pick the test.
    constexpr Graph::Test tests[] = {Graph::Test::Equals, Graph::Test::Differs, Graph::Test::Above, Graph::Test::Below};
    Graph::Condition condition{.test = Graph::Test::Set};
    const std::size_t sign = word.find_first_of(signs);
    if (sign != word.npos) {
      const std::optional<float> value = ReadNumber<float>(word.substr(sign + 1));
      if (!value) {
        Complain("no number in", word);
        return std::nullopt;
      }
      condition.test = tests[signs.find(word[sign])];
      condition.value = *value;
    } else if (word.starts_with('!')) {
      condition.test = Graph::Test::NotSet;
      word.remove_prefix(1);
    }
    condition.parameter = Parameter(word.substr(0, sign));
    return condition.parameter < 0 ? std::nullopt : std::optional(condition);
  }

  AnimatorController& m_from;
  Graph m_graph;
};

}  // namespace

AnimatorGraph BuildGraph(AnimatorController& controller) { return Builder(controller).Build(); }

static const Registered<AnimatorController> registered;
static const AssetFormat format("controller", "AnimatorController");

void AnimatorController::OnLoad() {
  if (!base) {
    graph = std::make_shared<const AnimatorGraph>(BuildGraph(*this));
    return;
  }
  graph = base->graph;
  // A copy, so the exchange below leaves the base's clips as they are.
  used = base->used;
  if (!graph) return Log::Error(path + ": its base isn't loaded; do they refer to each other?");
  // The paths are those in the shared graph. In a chain of bases they come from the controller
  // that built it, even where one in between has exchanged the clip.
  for (const auto& [clipPath, clip] : exchange) {
    const auto found = std::ranges::find(graph->clipPaths, clipPath);
    if (found == graph->clipPaths.end()) {
      Log::Error(path + ": its base has no clip \"" + clipPath + "\"");
    } else if (clip) {
      used[found - graph->clipPaths.begin()] = clip;
    }
  }
}

}  // namespace engine
