#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Animator;
class Camera;
}  // namespace engine

namespace game {

// The camera of the local player, with hands and weapon below it.
class CameraInfoModel : public BaseGameObject {
 public:
  Ref<Camera> mainCamera;
  Ref<Animator> cameraAnimator, fpvRootCameraAnimator;
  Ref<SceneObject> cameraTransform;
  Ref<SceneObject> cameraHolder;  // turns with the player's view
  Ref<SceneObject> cameraRunShake, aimMover, fViewHolder, weaponView, fpvRoot, fpsParentObj, healingObject;

  static void Fields(auto&& field) {
    using T = CameraInfoModel;
    field(Names<&T::mainCamera, &T::cameraAnimator, &T::fpvRootCameraAnimator, &T::cameraTransform, &T::cameraHolder,
                &T::cameraRunShake, &T::aimMover, &T::fViewHolder, &T::weaponView, &T::fpvRoot, &T::fpsParentObj,
                &T::healingObject>);
  }
};

}  // namespace game
