#pragma once

#include "game/data/SerializableContainer.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/data/weapons/WeaponPreset.h"

namespace engine {
struct AnimatorController;
}

namespace game {

// One knife. Its asset is "Weapons/NAME/NAME".
struct MeleeWeaponContainer : SerializableContainer, IWeaponPreset {
  float timeAttack = 1;            // seconds
  float distanceToAttack = 2;      // metres within which a stab begins
  float failDistanceToAttack = 4;  // metres beyond which it misses
  float angleToAttack = 45, failAngleToAttack = 50, errorAngle = 4;
  int damage = 100;
  Ref<AnimatorController> animatorController;
  int fov = 30;
  Vec3 offset{0};
  ServerWeaponContainer remote;  // the server's parameters, once they are there

  std::string Id() const override { return prefabName; }
  WeaponType Type() const override { return WeaponType::Melee; }

  static void Fields(auto&& field) {
    using T = MeleeWeaponContainer;
    field(Names<&T::prefabName, &T::timeAttack, &T::distanceToAttack, &T::failDistanceToAttack, &T::angleToAttack,
                &T::failAngleToAttack, &T::errorAngle, &T::damage, &T::animatorController, &T::skinContainer,
                &T::renderingOffsets, &T::fov, &T::offset, &T::presentationPosition, &T::presentationRotation,
                &T::presentationScale>);
  }
};

}  // namespace game
