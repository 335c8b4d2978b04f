#pragma once
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

// Bends a spine until its pointer looks at a place, each frame after the animators have posed the bones.
class AimSolver : public Component {
 public:
  static constexpr int Order = 2;  // after Animator and ClipPlayer

  struct Bone {
    Ref<SceneObject> bone;
    float share = 1;  // how much of the remaining angle this bone turns; 1 for the last bone
  };

  Ref<SceneObject> pointer;
  std::vector<Bone> bones;  // from the hip upwards
  // For a gun in the hands, for example: `heldBones` turn `held` to the target first, then `bones` turn `pointer`.
  Ref<SceneObject> held;
  std::vector<Bone> heldBones;
  Vec3 restTarget{0, 0, 10};  // in this object's space; counts until SetTarget is called
  float weight = 1;           // 0: leaves the pose alone

  Vec3 Target() const;
  void SetTarget(Vec3 world);

  void OnAnimate() override;

  static void Fields(auto&& field) {
    field(Names<&AimSolver::pointer, &AimSolver::bones, &AimSolver::restTarget, &AimSolver::weight,
                &AimSolver::heldBones>);
    field(Names<&AimSolver::held>, Optional);
  }

 private:
  void Point(const SceneObject& tip, const std::vector<Bone>& with) const;

  std::optional<Vec3> m_target;
};

}  // namespace engine
