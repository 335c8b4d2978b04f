#pragma once
#include <vector>
#include "game/foundation/BaseGameObject.h"
#include "game/rendering/ShadowPrimitiveData.h"

namespace engine {
class Animator;
class Camera;
class Collider;
struct BoxCollider;
class ParticleSystem;
}  // namespace engine

namespace game {

class IKAimController;
class PlayerAnimationEventsController;

// The points of a character's rig.
class CharacterInfoModel : public BaseGameObject {
 public:
  Ref<SceneObject> headPoint, bodyPoint, topAimPoint, bottomAimPoint, pelvisPoint;
  Ref<SceneObject> headBone, weaponParentTPS, animatorTransform, objectHead, healingObject;
  Ref<Animator> characterAnimator;
  Ref<game::IKAimController> iKAimController;
  Ref<PlayerAnimationEventsController> animationEvents;
  Ref<BoxCollider> headAimCollider, colliderMagnetic;
  Ref<Collider> colliderAim;
  std::vector<Ref<Collider>> shootingColliders, playerCollisions;
  Ref<ParticleSystem> lastHitParticles, enemyParticles;
  std::vector<ShadowPrimitiveData> shadowData;
  std::vector<Ref<SceneObject>> targetBones;  // that a falling body copies

  static void Fields(auto&& field) {
    using T = CharacterInfoModel;
    field(Names<&T::headPoint, &T::bodyPoint, &T::topAimPoint, &T::bottomAimPoint, &T::pelvisPoint, &T::headBone,
                &T::weaponParentTPS, &T::animatorTransform, &T::objectHead, &T::healingObject, &T::characterAnimator,
                &T::iKAimController, &T::animationEvents, &T::headAimCollider, &T::colliderMagnetic, &T::colliderAim,
                &T::shootingColliders, &T::playerCollisions, &T::lastHitParticles, &T::enemyParticles, &T::shadowData,
                &T::targetBones>);
  }
};

// The camera of the local player, with hands and weapon below it.
class CameraInfoModel : public BaseGameObject {
 public:
  Ref<Camera> mainCamera;
  Ref<Animator> cameraAnimator, fpvRootCameraAnimator;
  Ref<SceneObject> cameraTransform;
  Ref<SceneObject> cameraHolder;  // what the player's look turns
  Ref<SceneObject> cameraRunShake, aimMover, fViewHolder, weaponView, fpvRoot, fpsParentObj, healingObject;

  static void Fields(auto&& field) {
    using T = CameraInfoModel;
    field(Names<&T::mainCamera, &T::cameraAnimator, &T::fpvRootCameraAnimator, &T::cameraTransform, &T::cameraHolder,
                &T::cameraRunShake, &T::aimMover, &T::fViewHolder, &T::weaponView, &T::fpvRoot, &T::fpsParentObj,
                &T::healingObject>);
  }
};

}  // namespace game
