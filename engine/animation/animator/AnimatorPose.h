#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator/AnimatorRun.h"
#include "engine/animation/animator/Pose.h"

namespace engine {

// What an animator's layers make of everything that the clips of its controller move.
class AnimatorPose {
 public:
  // Takes the present pose as the resting one. Names of what is missing below `root` go into `missing`.
  AnimatorPose(SceneObject& root, const AnimatorController& controller, std::vector<std::string>& missing);

  // Takes other clips for the same graph. Parts that these move, too, keep their values; all others go back to rest.
  void UseClips(SceneObject& root, const AnimatorController& sameGraph, std::vector<std::string>& missing);
  void Rest();
  void Show(const AnimatorRun& run);

 private:
  struct Layer {
    std::vector<bool> moves;        // of each part
    std::vector<Vec4> value, from;  // of each part: now, and when the transition began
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
