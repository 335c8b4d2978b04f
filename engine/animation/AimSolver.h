#pragma once
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

// Bends a spine until its pointer looks at a place, each frame after the animators have posed the bones.
class AimSolver : public Component {
 public:
  static constexpr int Order = 2;  // behind Animator and ClipPlayer

  struct Bone {
    Ref<SceneObject> bone;
    float share = 1;  // of the angle that is left; the last bone needs 1
  };

  Ref<SceneObject> pointer;
  std::vector<Bone> bones;  // from the hip upwards
  // Turned to the target first, like a gun in the hands, by bones of its own. None: only the pointer is turned.
  Ref<SceneObject> held;
  std::vector<Bone> heldBones;
  Vec3 restTarget{0, 0, 10};  // in own space; counts until SetTarget is called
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
