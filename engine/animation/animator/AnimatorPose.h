#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator/AnimatorRun.h"
#include "engine/animation/animator/Pose.h"

namespace engine {

// Mixes an animator's layers, and writes the result into everything that its controller's clips move.
class AnimatorPose {
 public:
  // Takes the present pose as the resting one. Names of what is missing below `root` go into `missing`.
  AnimatorPose(SceneObject& root, const AnimatorController& controller, std::vector<std::string>& missing);

  // Replaces the clips, not the graph. Parts that old and new clips move keep their values; parts that only old clips
  // move go back to rest.
  void UseClips(SceneObject& root, const AnimatorController& sameGraph, std::vector<std::string>& missing);
  void Rest();
  void Show(const AnimatorRun& run);

 private:
  struct Layer {
    std::vector<bool> moves;  // whether this layer moves each part
    std::vector<Vec4> value;  // of each part
    std::vector<Vec4> from;   // value of each part when the transition began
    int entries = 0;
  };

  void Blend(Layer& layer, const AnimatorRun::Layer& run, const AnimatorGraph::State& state, float weight);

  Pose m_pose;
  std::vector<Pose::Clip> m_clips;
  std::vector<Layer> m_layers;
  std::vector<Vec4> m_rest, m_now;
  PoseMix m_mix;
};

}  // namespace engine
