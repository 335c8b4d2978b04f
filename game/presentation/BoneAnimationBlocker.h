#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Holds bones in the pose that they had in this component's first frame, whatever animates them.
class BoneAnimationBlocker final : public Component {
 public:
  static constexpr int Order = 3;  // runs after whatever poses the bones

  std::vector<Ref<SceneObject>> targetBones;
  float weight = 0;  // 0: the bones move freely; 1: not at all

  void OnAnimate() override;
  static void Fields(auto&& field) { field(Names<&BoneAnimationBlocker::targetBones, &BoneAnimationBlocker::weight>); }

 private:
  struct BoneData {
    Ref<SceneObject> bone;
    Vec3 referencePosition;
    Quat referenceRotation;
  };
  std::vector<BoneData> m_trackedBones;
  bool m_initialized = false;
};

}  // namespace game
