#pragma once
#include "game/data/SerializableContainer.h"
#include "game/data/sheets/Sheet.h"

namespace game {

// How players move, look and heal.
struct PlayerContainer : SerializableContainer, IGoogleSheetRestorable {
  struct CameraSettings {
    float cameraSens = 0, speedChange = 0, speedRotate = 0;
  };
  struct FOVMoveSettings {
    bool isSmoothEnd = false;
    float percentFromMax = 0, timeChange = 0;
  };
  struct RegenerationSettings {
    bool active = false;
    float penaltyTime = 0;  // seconds without damage until regeneration starts
    float regenTime = 0;    // seconds from empty to full
  };

  float speedRun = 0, speedWalkPenalty = 0, runAccelTime = 0, jump = 0;
  CameraSettings camera60fps, camera30fps, cameraDropSettings;

  float timeNoDamage = 3;        // seconds
  double maxMessageLatency = 0;  // seconds by which a hit or heal may be late and still count
  float animatorForwardSpeedMultipler = 0, animatorBackSpeedMultipler = 0;
  float animatorSideSpeedMultipler = 0;

  // Health and armor
  int maxHp = 0, maxArmor = 0;
  RegenerationSettings hpRegen, armorRegen;
  bool isInvincible = false;  // for developers: the local player takes no damage

  // Speed, and the stick's angles in degrees
  float sprint = 0, sprintDelay = 0, maxForwardAngle = 35, maxSideAngle = 100, moveSidePenalty = 0;
  float moveBackPenalty = 0;

  // What the camera does
  bool useCustomFov = false;
  FOVMoveSettings fovStartSettings, fovStopSettings;
  float trailAngleThreshold = 20, minAngleVertical = 0, maxAngleVertical = 0;
  float additionalAngleVertical = 0;

  // How the body follows the look
  float centerBodyLookAngleTimeout = 2, centerBodyLookAngleTimeoutSpeed = 5;
  float centerBodyMoveSpeed = 5;

  void TryRestoreFromSheet(const LoadedSheetData&) override;  // the table "Character settings"

  static void Fields(auto&& field) {
    using T = PlayerContainer;
    field(Names<&T::speedRun, &T::speedWalkPenalty, &T::runAccelTime, &T::jump, &T::camera60fps, &T::camera30fps,
                &T::cameraDropSettings, &T::timeNoDamage, &T::maxMessageLatency, &T::animatorForwardSpeedMultipler,
                &T::animatorBackSpeedMultipler, &T::animatorSideSpeedMultipler, &T::maxHp, &T::maxArmor, &T::hpRegen,
                &T::armorRegen, &T::isInvincible, &T::sprint, &T::sprintDelay, &T::maxForwardAngle, &T::maxSideAngle,
                &T::moveSidePenalty, &T::moveBackPenalty, &T::useCustomFov, &T::fovStartSettings, &T::fovStopSettings,
                &T::trailAngleThreshold, &T::minAngleVertical, &T::maxAngleVertical, &T::additionalAngleVertical,
                &T::centerBodyLookAngleTimeout, &T::centerBodyLookAngleTimeoutSpeed, &T::centerBodyMoveSpeed>);
  }
};

}  // namespace game
