#pragma once
#include <vector>

#include "engine/core/Scene.h"
#include "game/meta/PlayerAppearance.h"

namespace engine {
class Animator;
struct AnimatorController;
struct LodGroup;
}  // namespace engine

namespace game {

class Skeleton;

struct SkinAnimInfo {
  game::BodyType bodyType = game::BodyType::Unknown;
  Ref<engine::AnimatorController> animatorController;
};

// A component with a body somewhere below its object, which a PlayerSkinController dresses.
struct ISkinAnimation {
  virtual ~ISkinAnimation() = default;
  virtual const std::vector<SkinAnimInfo>& AnimInfo() const = 0;
  virtual Ref<Animator> PlayerAnimator() const = 0;
  Ref<game::Skeleton> Skeleton() const;
  Ref<LodGroup> LODGroup() const;
};

struct ISkinHelperModel {  // where clothes hang on a rig; null while there is no rig
  virtual ~ISkinHelperModel() = default;
  virtual Ref<SceneObject> M_TPVRoot() const = 0;
  virtual Ref<SceneObject> M_FPVRoot() const = 0;  // for the local player only
  virtual Ref<SceneObject> HeadBone() const = 0;
  virtual Ref<Animator> PlayerAnimator() const = 0;
};

}  // namespace game
