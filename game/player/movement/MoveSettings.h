#pragma once
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/core/Scene.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/data/players/PlayerContainer.h"

namespace game {

// Times are seconds, speeds metres a second.
struct JumpingSettings {
  float jumpSpeed = 0;
  float gravity = 0;                  // a factor for the usual gravity
  float timeBetweenJumps = 0;         // a jump sooner than this after a landing is weaker than the last one
  float degradingEffect = 0;          // the share by which a jump within timeBetweenJumps is weaker
  float degradingEffectDuration = 0;  // this long after a landing, jumps have their full strength again
  float minimumJumpSpeed = 0;
  float minimumFallTime = 0;  // a shorter fall doesn't count as a landing
  // False: jumps regain their strength little by little during degradingEffectDuration. True: all of it at the end.
  bool recoverImmediately = false;
};

struct HardModifer {  // a stick that is pushed less far than `max` counts as `value`
  float max = 0, value = 0;
};

// How a player walks, and how that is shown. Set on its template.
struct MoveSettings {
  Ref<PlayerContainer> playerContainer;

  // How the stick is smoothed. Rates are per second.
  Ref<InputSettingsContainer> inputSettingsPreset;  // has the inertia "Main", and "Jump" for the air
  Curve playerVelocityModifer;
  bool useHardModifer = false;  // velocityHardModifers count instead of playerVelocityModifer
  std::vector<HardModifer> velocityHardModifers;
  bool useInputSmooth = true;
  float inputSmooth = 0, startInputSmooth = 0;

  // Speed. The most that it changes in 1/60 s is speedInterpolation * inputInterpolationCurve.At(the stick's tilt).
  float speedInterpolation = 0.05f;
  Curve inputInterpolationCurve;
  float sprintBuff = 0.22f, sprintAngle = 60, sprintInput = 0.8f;

  // Up and down
  JumpingSettings jumpingSettings;
  float jumpTimeThreshold = 0.1f;  // seconds in the air after which the player counts as jumping
  float fpsGroundCheckerRadius = 0.2f, tpsGroundCheckerRadius = 0.6f;
  LayerMask groundIs;
  float groundStateGravityMultipler = 1, minSpeedFall = 3;
  float fallLimit = -100;  // metres; a player who falls below is put back where it last stood
  Vec3 spawnPointOffset{0};

  // Animation. Times are in seconds, all else is in shares of the stick's tilt.
  float hitAnimationTimeout = 10;
  float minMoveAnimationSpeed = 0.2f, forwardMoveAnimationDumpTime = 0.2f, backMoveAnimationDumpTime = 0.2f;
  float sidewalkAnimatorThreshold = 0.65f, backAnimatorThreshold = 0.65f;
  Curve animatorSpeedStrightModifer{{0, 0, 0, 0}, {1, 1, 0, 0}};
  float fovChangeThreshold = 0.8f, runningThreshold = 0.6f;

  static void Fields(auto&& field) {
    using T = MoveSettings;
    field(Names<&T::playerContainer, &T::inputSettingsPreset, &T::playerVelocityModifer, &T::useHardModifer,
                &T::velocityHardModifers, &T::useInputSmooth, &T::inputSmooth, &T::startInputSmooth,
                &T::speedInterpolation, &T::inputInterpolationCurve, &T::sprintBuff, &T::sprintAngle, &T::sprintInput,
                &T::jumpingSettings, &T::jumpTimeThreshold, &T::fpsGroundCheckerRadius, &T::tpsGroundCheckerRadius,
                &T::groundIs, &T::groundStateGravityMultipler, &T::minSpeedFall, &T::fallLimit, &T::spawnPointOffset,
                &T::hitAnimationTimeout, &T::minMoveAnimationSpeed, &T::forwardMoveAnimationDumpTime,
                &T::backMoveAnimationDumpTime, &T::sidewalkAnimatorThreshold, &T::backAnimatorThreshold,
                &T::animatorSpeedStrightModifer, &T::fovChangeThreshold, &T::runningThreshold>);
  }
};

}  // namespace game
