/*
 * Mixes what an AnimatorRun is playing into one pose and writes it to the scene. Show starts from
 * the resting values and lets each layer in turn blend its state's clips over what the layers
 * below have left; only the final result is written. All lists of values share the index of the
 * pose's parts, and the layers follow the order of the graph's.
 */
#include "engine/animation/animator/AnimatorPose.h"

#include <algorithm>

namespace engine {
namespace {

// Wraps before narrowing to float, which would blur the fraction of a loop that has run for long.
float PlaceInClip(double time, bool loops) {
  return static_cast<float>(loops ? time - std::floor(time) : std::clamp(time, 0.0, 1.0));
}

}  // namespace

AnimatorPose::AnimatorPose(SceneObject& root, const AnimatorController& controller, std::vector<std::string>& missing) {
  // One binding per clip in the same order, since the graph's indices point into this list.
  for (const Ref<AnimationClip>& clip : controller.used) m_clips.push_back(m_pose.Bind(root, clip, missing));
  for (const PosePart& part : m_pose.parts) m_rest.push_back(part.Read());
  for (const AnimatorGraph::Layer& layer : controller.graph->layers) {
    Layer& made = m_layers.emplace_back();
    made.value = made.from = m_rest;
    const Ref<SceneObject> top = FindBelow(root, layer.below);
    if (!top) missing.push_back(layer.below);
    for (const PosePart& part : m_pose.parts) made.moves.push_back(top && part.Object()->IsAtOrBelow(*top));
  }
}

void AnimatorPose::UseClips(SceneObject& root, const AnimatorController& sameGraph, std::vector<std::string>& missing) {
  // Still needed below: the constructor takes the present, animated values as resting ones, so the
  // old resting values must be carried over.
  AnimatorPose before = std::move(*this);
  *this = AnimatorPose(root, sameGraph, missing);
  for (std::size_t old = 0; old < before.m_rest.size(); ++old) {
    const std::size_t part = std::ranges::find(m_pose.parts, before.m_pose.parts[old]) - m_pose.parts.begin();
    if (part == m_rest.size()) {
      before.m_pose.parts[old].Write(before.m_rest[old]);
      continue;
    }
    m_rest[part] = before.m_rest[old];
    for (std::size_t layer = 0; layer < m_layers.size(); ++layer) {
      m_layers[layer].value[part] = before.m_layers[layer].value[old];
      m_layers[layer].from[part] = before.m_layers[layer].from[old];
    }
  }
  // Otherwise Blend would take the running state for a new one and restart from the latest value.
  for (std::size_t layer = 0; layer < m_layers.size(); ++layer)
    m_layers[layer].entries = before.m_layers[layer].entries;
}

void AnimatorPose::Rest() {
  for (std::size_t part = 0; part < m_rest.size(); ++part) m_pose.parts[part].Write(m_rest[part]);
}

void AnimatorPose::Show(const AnimatorRun& run) {
  m_now = m_rest;
  for (int i = 0; i < std::ssize(m_layers); ++i) {
    Blend(m_layers[i], run.Layers()[i], run.Present(i), run.Graph().layers[i].weight);
  }
  for (std::size_t part = 0; part < m_now.size(); ++part) m_pose.parts[part].Write(m_now[part]);
}

void AnimatorPose::Blend(Layer& layer, const AnimatorRun::Layer& run, const AnimatorGraph::State& state, float weight) {
  // A state was entered since the last Show. Starting from the layer's last value avoids a jump,
  // even in the middle of another transition.
  if (layer.entries != run.entries) layer.from = layer.value;
  layer.entries = run.entries;

  m_mix.Clear(m_now.size());
  for (std::size_t i = 0; i < state.clips.size(); ++i) {
    const Pose::Clip& clip = m_clips[state.clips[i].clip];
    if (clip.clip) m_mix.Add(m_pose, clip, PlaceInClip(run.time, clip.clip->loop), run.weights[i]);
  }
  for (std::size_t part = 0; part < m_now.size(); ++part) {
    if (!layer.moves[part]) continue;
    // A part that the state's clips don't move keeps what the layers below gave it, or else its resting value.
    const bool isTurn = m_pose.parts[part].IsTurn();
    // If two clips count 0.5 each and only one moves this part, half of the value comes from
    // below.
    const float share = std::min(m_mix.Weight(part), 1.0f);
    Vec4 value = share > 0 ? Mix(m_now[part], m_mix.Value(part), share, isTurn) : m_now[part];
    if (run.blended < 1) value = Mix(layer.from[part], value, run.blended, isTurn);
    layer.value[part] = value;
    m_now[part] = Mix(m_now[part], value, weight, isTurn);
  }
}

}  // namespace engine
