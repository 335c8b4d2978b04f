#include "game/weapons/hands/MeleeWeaponController.h"

#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/decals/DecalController.h"

namespace game {

void MeleeWeaponController::ActivateAttack(Ref<SceneObject> enemy, SceneObject& camera, bool isHit) {
  Object().SetActive(true);
  AnimatorExtentions::SetTriggerWithCheck(Object().Find<Animator>(), "KnifeAttack");
  StopRoutines();
  StartRoutine(Attack(enemy, camera, isHit));
}

void MeleeWeaponController::DeactivateAttack() { Object().SetActive(false); }

Routine MeleeWeaponController::Attack(Ref<SceneObject> enemy, Ref<SceneObject> camera, bool isHit) {
  co_await seconds(m_perticlesDelay);
  if (isHit && enemy && camera && m_particles) ShowHit(*enemy, *camera);
  co_await seconds(Preset().timeAttack - m_perticlesDelay);
  DeactivateAttack();
  onEndAttack.Raise();
}

// Shows the hit on the side of the enemy that the camera sees, and higher if the camera looks up.
void MeleeWeaponController::ShowHit(SceneObject& enemy, const SceneObject& camera) const {
  constexpr Vec3 up(0, 1, 0);
  constexpr float chest = 0.4f, before = 0.2f;
  const Vec3 here = Normalized(camera.Position() - (enemy.Position() + up * chest));
  DecalController::Show(*m_particles, enemy.Position() + up * (chest + camera.Forward().y) + here * before,
                        {.direction = here, .hitTransform = enemy}, camera.Forward());
}

static const Registered<MeleeWeaponController> knife;
static const Registered<EmptyMeleeWeaponController> emptyKnife;

}  // namespace game
