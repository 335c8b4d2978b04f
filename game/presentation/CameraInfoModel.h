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
  Ref<SceneObject> cameraHolder;  // what the player's look turns
  Ref<SceneObject> fViewHolder, weaponView, fpvRoot, healingObject;

  static void Fields(auto&& field) {
    using T = CameraInfoModel;
    field(Names<&T::mainCamera, &T::cameraAnimator, &T::fpvRootCameraAnimator, &T::cameraTransform, &T::cameraHolder,
                &T::fViewHolder, &T::weaponView, &T::fpvRoot, &T::healingObject>);
  }
};

}  // namespace game
