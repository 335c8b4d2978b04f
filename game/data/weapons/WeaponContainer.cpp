#include "game/data/weapons/WeaponContainer.h"

#include "engine/animation/AnimatorController.h"
#include "game/data/weapons/MeleeWeaponContainer.h"
#include "game/data/weapons/WeaponAbilityCollection.h"
#include "game/data/weapons/WeaponSkinContainer.h"

namespace game {

float WeaponContainer::ShootFovIdlePattern(float normalizedTime) const {
  return shootFovCurve.At(normalizedTime) * shootFovIdleMul;
}
float WeaponContainer::ShootFovMovePattern(float normalizedTime) const {
  return shootFovCurve.At(normalizedTime) * shootFovMoveMul;
}

static const Registered<WeaponContainer> gun;
static const Registered<MeleeWeaponContainer> knife;
static const Registered<UFPSWeaponControllerContainer> sway;
static const Registered<UFPSCustomCameraControllerContainer> shake;

}  // namespace game
