#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Body;
}

namespace game {

struct RagdollData {
  Ref<Body> headRigidbody, bodyRigidbody;            // what a shot pushes
  std::vector<Ref<Body>> _constantForceRigidBodies;  // fall faster than the others
  std::vector<Ref<Body>> bones;                      // in the order of CharacterInfoModel::targetBones
};

// The physical bodies and joints of somebody who falls. It draws nothing.
class RagdollSkeleton : public Component {
 public:
  const RagdollData& Data() const { return m_data; }
  void SetActive(bool falls);  // false: stops, and keeps its pose
  void SyncFrom(const std::vector<Ref<SceneObject>>& bones);
  void SetDefault();  // takes the pose in which it was created

  void OnCreate() override;
  void OnStep() override;
  static void Fields(auto&& field) { field(Names<&RagdollSkeleton::gravityScale, &RagdollSkeleton::m_data>); }

  float gravityScale = 1;

 private:
  struct Pose {
    Vec3 position;
    Quat rotation;
  };

  RagdollData m_data;
  std::vector<Pose> m_defaultPoses;
};

}  // namespace game
