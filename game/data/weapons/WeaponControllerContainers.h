#pragma once
#include "engine/assets/Curve.h"
#include "game/data/SerializableContainer.h"

namespace game {

struct UFPSWeaponSettings {
  float weaponRotationSpeed = 0.75f, weaponReturnSpeed = 0.75f, weaponReturnDelay = 0.2f;
  Vec3 weaponRotationRadius{0.05f};
};

// How a gun sways in the local player's hands.
struct UFPSWeaponControllerContainer : SerializableContainer {
  UFPSWeaponSettings defaultSettings, aimSettimgs;
  float lookingSmooth = 3, sideVelocityRollAffect = 1, sideVelocityYawAffect = 0.7f, yawSmooth = 0.75f;
  float forwardVelocityAffect = 2.75f;
  float fallAngleThreshold = 15, fallThreshold = 0.225f;
  float shootChangeSpeed = 2, aimChangeSpeed = 5, toAimSpeed = 10;
  float fallImpactAnimationTime = 0, fallImpactAnimationCurveMultipler = 0;
  Curve fallImpactAimationCurve, defaultProceduralShootCurve;

  static void Fields(auto&& field) {
    using T = UFPSWeaponControllerContainer;
    field(
        Names<&T::defaultSettings, &T::aimSettimgs, &T::lookingSmooth, &T::sideVelocityRollAffect,
              &T::sideVelocityYawAffect, &T::yawSmooth, &T::forwardVelocityAffect, &T::fallAngleThreshold,
              &T::fallThreshold, &T::shootChangeSpeed, &T::aimChangeSpeed, &T::toAimSpeed, &T::fallImpactAnimationTime,
              &T::fallImpactAnimationCurveMultipler, &T::fallImpactAimationCurve, &T::defaultProceduralShootCurve>);
  }
};

// How the local player's camera shakes.
struct UFPSCustomCameraControllerContainer : SerializableContainer {
  float positionKneeling = 0.032f, rotationKneeling = 4;
  int positionKneelingSoftness = 1, rotationKneelingSoftness = 2;
  float explosionPower = 1, explosionDamping = 0.6f, explosionStiffness = 0.8f, explosionMaxRollRorce = 2;
  float stiffness = 0, damping = 0, power = 1, maxPause = 1, minHpPercent = 0.1f, cooldown = 0, hitFrames = 10;
  float fallImpactAnimationTime = 0, fallImpactAnimationCurveMultipler = 0;
  Curve fallImpactAimationCurve;

  static void Fields(auto&& field) {
    using T = UFPSCustomCameraControllerContainer;
    field(Names<&T::positionKneeling, &T::positionKneelingSoftness, &T::rotationKneeling, &T::rotationKneelingSoftness,
                &T::explosionPower, &T::explosionDamping, &T::explosionStiffness, &T::explosionMaxRollRorce,
                &T::stiffness, &T::damping, &T::power, &T::maxPause, &T::minHpPercent, &T::cooldown, &T::hitFrames,
                &T::fallImpactAnimationTime, &T::fallImpactAnimationCurveMultipler, &T::fallImpactAimationCurve>);
  }
};

}  // namespace game
