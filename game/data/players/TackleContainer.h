#pragma once
#include "engine/assets/Curve.h"
#include "game/data/SerializableContainer.h"

namespace game {

// A tackle: down, along the ground, up again. Seconds, degrees; curves run over their phase from 0 to 1.
struct TackleContainer : SerializableContainer {
  float cooldownTime = 0;
  bool playSprintAnimation = false;

  Curve crouchingSpeedCurve, crouchingHeightCurve, crouchingCameraSensReductionCurve;
  float crouchingTime = 0, crouchingMinVerticalCamAngle = 0, crouchingMaxHorizontalCamAngle = 0;
  float crouchingCameraRotationTilt = 0;

  Curve slidingSpeedCurve, slidingRotationSpeedCurve, slidingCameraSensReductionCurve;
  bool isSlidingInterruptable = false;
  float slidingTime = 0, slidingMinVerticalCamAngle = 0, slidingMaxHorizontalCamAngle = 0, slidingCameraY = 0;

  Curve standingSpeedCurve, standingHeightCurve, standingCameraSensReductionCurve;
  float standingTime = 0, standingMinVerticalCamAngle = 0, standingMaxHorizontalCamAngle = 0;
  float standingCameraRotationTilt = 0;

  float relativeFOV = 0, FOVChangingTime = 0;
  bool FOVSmoothEnd = false;

  static void Fields(auto&& field) {
    using T = TackleContainer;
    field(Names<&T::cooldownTime, &T::playSprintAnimation, &T::crouchingSpeedCurve, &T::crouchingTime,
                &T::crouchingHeightCurve, &T::crouchingMinVerticalCamAngle, &T::crouchingMaxHorizontalCamAngle,
                &T::crouchingCameraRotationTilt, &T::crouchingCameraSensReductionCurve, &T::slidingSpeedCurve,
                &T::slidingTime, &T::slidingRotationSpeedCurve, &T::isSlidingInterruptable,
                &T::slidingMinVerticalCamAngle, &T::slidingMaxHorizontalCamAngle, &T::slidingCameraY,
                &T::slidingCameraSensReductionCurve, &T::standingSpeedCurve, &T::standingTime, &T::standingHeightCurve,
                &T::standingMinVerticalCamAngle, &T::standingMaxHorizontalCamAngle, &T::standingCameraRotationTilt,
                &T::standingCameraSensReductionCurve, &T::relativeFOV, &T::FOVChangingTime, &T::FOVSmoothEnd>);
  }
};

// How bodies fall.
struct RagdollContainer : Asset {
  bool remoteRagdoll = true;  // players of other clients fall like this, too
  float grenadeForce = 1500, pistolForce = 300;

  static void Fields(auto&& field) {
    using T = RagdollContainer;
    field(Names<&T::remoteRagdoll, &T::grenadeForce, &T::pistolForce>);
  }
};

}  // namespace game
