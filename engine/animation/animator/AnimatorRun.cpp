/*
 * Runs a controller's layers: which state each is in, how far it has played and how much each of
 * its clips counts. Each call of Advance takes at most one transition per layer, weighs the clips,
 * passes the time and returns the root motion, while entered and left states and the clips' calls
 * are appended to the caller's notices. Parameter values are shared by all layers. Time is counted
 * in lengths of the clip, so blended clips of different lengths stay in step.
 */
#include "engine/animation/animator/AnimatorRun.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

using Notices = std::vector<AnimatorNotice>;
using Kind = AnimatorNotice::Kind;

void NoteEnter(const AnimatorGraph::State& state, std::string_view machineBefore, const StateInfo& info,
               Notices& notices) {
  // The machine comes before its state, and only if it changes: going from "Grenade/Aim" to
  // "Grenade/Throw" notes just "Throw".
  if (!state.machine.empty() && state.machine != machineBefore) notices.push_back({Kind::Enter, state.machine, info});
  notices.push_back({Kind::Enter, state.name, info});
}

void NoteExit(const AnimatorGraph::State& state, std::string_view machineAfter, const StateInfo& info,
              Notices& notices) {
  notices.push_back({Kind::Exit, state.name, info});
  if (!state.machine.empty() && state.machine != machineAfter) notices.push_back({Kind::Exit, state.machine, info});
}

// How often a clip has passed the place `at` once it has come to `time`, both in lengths of the clip. A call is due as
// often as this number has grown since the last frame, so none is lost or doubled.
double TimesPassed(double at, double time, bool loops) {
  // A loop has passed the place 0.25 three times at 2.5: at 0.25, 1.25 and 2.25.
  const double turns = std::floor(time - at) + 1;
  return loops ? turns : std::clamp(turns, 0.0, 1.0);
}

void NoteCalls(const AnimationClip& clip, double from, double to, bool isNew, Notices& notices) {
  if (clip.calls.empty() || clip.length <= 0) return;
  struct Due {
    double time;
    const AnimationClip::Call* call;
  };
  std::vector<Due> due;
  for (const AnimationClip::Call& call : clip.calls) {
    const double at = call.time / clip.length;
    const double now = TimesPassed(at, to, clip.loop);
    // In a new state a call exactly at the start is still due, so the start is taken a hair
    // earlier; otherwise a call at 0 would be lost.
    double passed = TimesPassed(at, isNew ? std::nextafter(from, -1) : from, clip.loop);
    // At most 100 calls: code may set such a speed that the clip passes this place thousands of times in a frame.
    for (passed = std::max(passed, now - 100); passed < now; ++passed) due.push_back({at + passed, &call});
  }
  // While a loop goes from 0.5 to 1.5, its calls at 0.2 and 0.8 are due at 1.2 and 0.8, so they
  // change places. Equal times keep the clip's order.
  std::ranges::stable_sort(due, {}, &Due::time);
  for (const Due& next : due) notices.push_back({Kind::Call, next.call->method, {}, next.call->argument});
}

}  // namespace

AnimatorRun::AnimatorRun(const AnimatorController& controller, Notices& notices)
    : m_graph(controller.graph), m_clips(controller.used), m_layers(m_graph->layers.size()) {
  // Keeps the order of the graph's parameters, as conditions use the same index.
  for (const AnimatorGraph::Parameter& parameter : m_graph->parameters) m_values.push_back(parameter.start);
  for (int layer = 0; layer < std::ssize(m_layers); ++layer) NoteEnter(Present(layer), "", Info(layer), notices);
}

// Works out how much each of a state's clips counts. Each clip has a place, and the blend parameters are the wanted
// place. A clip has the weight 1 at its own place, less on the way to another clip's place, and 0 there.
void AnimatorRun::Weigh(const AnimatorGraph::State& state, std::vector<float>& weights) const {
  weights.assign(state.clips.size(), 1);
  if (weights.size() < 2) return;
  const Vec2 wanted{Read(state.blendX), Read(state.blendY)};
  float sum = 0;
  for (std::size_t i = 0; i < weights.size(); ++i) {
    const Vec2 place = state.clips[i].place;
    for (const AnimatorGraph::Clip& other : state.clips) {
      // Places 0 and 1 with 0.25 wanted give the weights 0.75 and 0.25. With 2 wanted, beyond the
      // last place, they are 0 and 1.
      const Vec2 way = other.place - place;
      if (&other != &state.clips[i])
        weights[i] = std::min(weights[i], 1 - glm::dot(wanted - place, way) / glm::dot(way, way));
    }
    sum += weights[i] = std::max(weights[i], 0.0f);
  }
  // For finite parameters the clip nearest to the wanted place has at least 0.5, since that place
  // is at most halfway to any other clip; so the sum isn't 0.
  for (float& weight : weights) weight /= sum;
}

StateInfo AnimatorRun::Info(int layer) const {
  const AnimatorGraph::State& state = Present(layer);
  constexpr float whole = 1;
  if (state.clips.size() < 2) return Info(layer, {&whole, state.clips.size()});
  std::vector<float> weights;
  Weigh(state, weights);
  return Info(layer, weights);
}

StateInfo AnimatorRun::Info(int layer, std::span<const float> weights) const {
  const AnimatorGraph::State& state = Present(layer);
  StateInfo info{.nameHash = state.nameHash, .time = static_cast<float>(m_layers[layer].time)};
  for (std::size_t i = 0; i < weights.size(); ++i) {
    const AnimationClip* clip = ClipOf(state.clips[i]);
    if (!clip) continue;
    // Weights of 0.75 and 0.25 with lengths 1 and 2 give 1.25.
    info.length += weights[i] * clip->length;
    info.loops |= clip->loop;
  }
  return info;
}

void AnimatorRun::Enter(int index, int state, float over, float time, Notices& notices) {
  Layer& layer = m_layers[index];
  const AnimatorGraph::State& from = Present(index);
  const AnimatorGraph::State& to = m_graph->layers[index].states[state];
  // Must come before the layer is overwritten, as Info reads its time.
  NoteExit(from, to.machine, Info(index), notices);
  // Without a transition time the state counts fully at once, so PassTime doesn't divide by 0.
  layer = {.state = state, .entries = layer.entries + 1, .time = time, .over = over, .blended = over > 0 ? 0.0f : 1.0f};
  NoteEnter(to, from.machine, Info(index), notices);
}

void AnimatorRun::LeaveAll(Notices& notices) const {
  for (int layer = 0; layer < std::ssize(m_layers); ++layer) NoteExit(Present(layer), "", Info(layer), notices);
}

bool AnimatorRun::Holds(const AnimatorGraph::Condition& condition) const {
  const float value = m_values[condition.parameter];
  switch (condition.test) {
    case AnimatorGraph::Test::Set: return value != 0;
    case AnimatorGraph::Test::NotSet: return value == 0;
    case AnimatorGraph::Test::Equals: return value == condition.value;
    case AnimatorGraph::Test::Differs: return value != condition.value;
    case AnimatorGraph::Test::Above: return value > condition.value;
    case AnimatorGraph::Test::Below: return value < condition.value;
  }
  return false;
}

void AnimatorRun::TakeTransition(int index, Notices& notices) {
  using Transition = AnimatorGraph::Transition;
  const Layer& layer = m_layers[index];
  const auto isOpen = [&](const Transition& transition) {
    return layer.time >= transition.at &&
           std::ranges::all_of(transition.when, [this](const auto& condition) { return Holds(condition); });
  };
  const auto take = [&](const Transition& transition) {
    for (const AnimatorGraph::Condition& condition : transition.when) {
      // Values are shared, so a trigger used here is gone for the layers after this one. Triggers
      // that no taken transition asks for stay set.
      if (m_graph->parameters[condition.parameter].kind == ParameterKind::Trigger) m_values[condition.parameter] = 0;
    }
    Enter(index, transition.to, transition.over, 0, notices);
  };
  for (const Transition& transition : m_graph->layers[index].any) {
    // Without a trigger, a transition to the running state would restart it in every frame in
    // which its conditions hold.
    if ((transition.hasTrigger || transition.to != layer.state) && isOpen(transition)) return take(transition);
  }
  for (const Transition& transition : Present(index).go) {
    if (isOpen(transition)) return take(transition);
  }
}

// Returns how many seconds of the clip were played. These differ from `seconds` if it plays faster or slower.
float AnimatorRun::PassTime(Layer& layer, const AnimatorGraph::State& state, float length, float seconds) const {
  // Uses the unscaled seconds: with `over` = 0.2, a frame of 0.05 adds 0.25 at whatever speed the
  // state plays.
  if (layer.blended < 1) layer.blended = std::min(1.0f, layer.blended + std::abs(seconds) / layer.over);
  const float passed = seconds * state.speed * (state.speedBy < 0 ? 1 : Read(state.speedBy));
  layer.time = length > 0 ? layer.time + passed / length : 1;  // a state without clips has ended at once
  return passed;
}

RootMotion AnimatorRun::Advance(float seconds, Notices& notices) {
  RootMotion motion;
  for (int index = 0; index < std::ssize(m_layers); ++index) {
    TakeTransition(index, notices);
    Layer& layer = m_layers[index];
    // Read after TakeTransition, which may have changed the state.
    const AnimatorGraph::State& state = Present(index);
    Weigh(state, layer.weights);
    const double before = layer.time;
    const float passed = PassTime(layer, state, Info(index, layer.weights).length, seconds);
    const std::size_t strongest = std::ranges::max_element(layer.weights) - layer.weights.begin();
    for (std::size_t k = 0; k < state.clips.size(); ++k) {
      const AnimationClip* clip = ClipOf(state.clips[k]);
      if (!clip) continue;
      // Only the clip that counts most makes calls, or mixed walking and running would sound two
      // sets of steps.
      if (k == strongest) NoteCalls(*clip, before, layer.time, layer.isNew, notices);
      // Only the first layer adds to the root motion.
      if (index > 0) continue;
      motion.by += Vec3(clip->move.x, 0, clip->move.y) * (layer.weights[k] * passed);
      motion.degrees += clip->turn * layer.weights[k] * passed;
    }
    // From now on a call exactly at the previous time counts as passed.
    layer.isNew = false;
  }
  return motion;
}

}  // namespace engine
