#pragma once
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/animation/animator/AnimatorGraph.h"

namespace engine {

// What an animator has to tell once all layers are posed.
struct AnimatorNotice {
  enum class Kind { Enter, Exit, Call } kind;
  std::string name;  // of a state, a machine or a method
  StateInfo info = {};
  Value argument = {};
};

struct RootMotion {
  Vec3 by{0};  // in the moving object's own directions
  float degrees = 0;
};

// A controller at work: its parameters and present states. Starting anew means making a new one.
class AnimatorRun {
 public:
  struct Layer {
    int state = 0;
    int entries = 0;             // how often a state was entered; AnimatorPose sees by it that a transition has begun
    double time = 0;             // in lengths of the clip; runs on past 1
    float over = 0;              // seconds that the last transition takes
    float blended = 1;           // how far the last transition has come, 0 to 1
    std::vector<float> weights;  // of the state's clips
    bool isNew = true;           // the state was just entered: its clip's calls at exactly `time` are still due
  };

  // Entering the first states gives notices too.
  AnimatorRun(const AnimatorController& controller, std::vector<AnimatorNotice>& notices);

  const AnimatorGraph& Graph() const { return *m_graph; }
  const std::vector<Layer>& Layers() const { return m_layers; }
  const AnimatorGraph::State& Present(int layer) const { return m_graph->layers[layer].states[m_layers[layer].state]; }
  StateInfo Info(int layer) const;

  float Read(int parameter) const { return parameter < 0 ? 0 : m_values[parameter]; }
  void Write(int parameter, float value) { m_values[parameter] = value; }
  void UseClips(const AnimatorController& sameGraph) { m_clips = sameGraph.used; }

  void Enter(int layer, int state, float over, float time, std::vector<AnimatorNotice>& notices);
  void LeaveAll(std::vector<AnimatorNotice>& notices) const;
  // Takes at most one transition a layer, then lets time pass.
  RootMotion Advance(float seconds, std::vector<AnimatorNotice>& notices);

 private:
  const AnimationClip* ClipOf(const AnimatorGraph::Clip& clip) const { return m_clips[clip.clip].Get(); }
  StateInfo Info(int layer, std::span<const float> weights) const;
  void Weigh(const AnimatorGraph::State& state, std::vector<float>& weights) const;
  bool Holds(const AnimatorGraph::Condition& condition) const;
  void TakeTransition(int layer, std::vector<AnimatorNotice>& notices);
  float PassTime(Layer& layer, const AnimatorGraph::State& state, float length, float seconds) const;

  std::shared_ptr<const AnimatorGraph> m_graph;
  std::vector<Ref<AnimationClip>> m_clips;
  std::vector<float> m_values;
  std::vector<Layer> m_layers;
};

}  // namespace engine
