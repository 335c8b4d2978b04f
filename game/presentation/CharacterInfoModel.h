#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/rendering/ShadowPrimitiveData.h"

namespace engine {
class Animator;
class Collider;
class BoxCollider;
class ParticleSystem;
}  // namespace engine

namespace game {

class IKAimController;
class PlayerAnimationEventsController;

// What a character's rig is made of. Its template fills it in, so nobody searches by name.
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
  bool showEnemyParticles = true;
  std::vector<ShadowPrimitiveData> shadowData;
  std::vector<Ref<SceneObject>> targetBones;  // bones whose pose a falling body copies

  const std::vector<Ref<SceneObject>>& AllBones() const { return m_allBones; }  // empty before its first frame
  void EnableColliders(bool on);  // switches colliderAim, and the colliders that were active in the first frame
  void FindCollisions();          // fills playerCollisions with all that can't be shot; for tools that make templates

  void OnStart() override;
  static void Fields(auto&& field) {
    using T = CharacterInfoModel;
    field(Names<&T::headPoint, &T::bodyPoint, &T::topAimPoint, &T::bottomAimPoint, &T::pelvisPoint, &T::headBone,
                &T::weaponParentTPS, &T::animatorTransform, &T::objectHead, &T::healingObject, &T::characterAnimator,
                &T::iKAimController, &T::animationEvents, &T::headAimCollider, &T::colliderMagnetic, &T::colliderAim,
                &T::shootingColliders, &T::playerCollisions, &T::lastHitParticles, &T::enemyParticles, &T::shadowData,
                &T::targetBones>);
    field(Names<&T::showEnemyParticles>, Optional);
  }

 private:
  std::vector<Ref<Collider>> m_activeColliders;
  std::vector<Ref<SceneObject>> m_allBones;
};

}  // namespace game
