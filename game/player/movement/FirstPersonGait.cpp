#include "game/player/movement/FirstPersonGait.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/input/cameras/ICameraFOVController.h"
#include "game/player/movement/PlayerMoveController.h"
#include "game/player/movement/TackleController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

constexpr float DampTime = 0.15f;

}  // namespace

void FirstPersonGait::OnCreate() {
  m_player = Object().Find<IGamePlayerController>();
  m_mover = Object().Find<PlayerMoveController>();
  m_state = Object().Find<PlayerStateController>();
  m_tackle = Object().Find<TackleController>();
  m_animation = m_player->AnimationSyncController();
  m_weapons = m_player->PlayerWeaponController();
  m_hands = m_player->CameraInfo()->fpvRootCameraAnimator;
  m_camera = m_player->CameraInfo()->cameraAnimator;
  m_fov = Object().Find<ICameraFOVController>();
  m_targetFinder = Object().Find<ITargetFinderController>();
  m_behaviours = Object().FindAllInChildren<UFPSCustomCharacterBehaviour>(Which::All);
  m_player->LocalPlayerGetsDamage += {this, &FirstPersonGait::OnDamage};
  m_player->LocalPlayerRespawned += {this, [this] { m_view = View::Usual; }};
  m_player->IsStunnedChanged += {this, &FirstPersonGait::OnStunnedChanged};
  m_state->StateChanged += {this, &FirstPersonGait::OnPlayerStateChanged};
}

Ref<IWeaponController> FirstPersonGait::Weapon() const { return m_weapons ? m_weapons->CurrentWeapon() : nullptr; }

bool FirstPersonGait::IsTargetFound() const { return m_targetFinder && m_targetFinder->Target(); }

bool FirstPersonGait::IsAiming() const {
  const Ref<IWeaponController> weapon = Weapon();
  return weapon && weapon->IsActiveAim();
}

void FirstPersonGait::Show(const Stride& stride) {
  switch (m_state->CurrentState()) {
    case Idle: return ShowRunning(stride);
    case Tackle: return ShowTackle();
    case Jumping:
    case JumpPad: StopRunningAnimation(); [[fallthrough]];
    default: ShowStanding({});
  }
}

void FirstPersonGait::ShowRunning(const Stride& stride) {
  const MoveSettings& settings = *m_mover;
  const Vec2 stick = stride.stick;
  const float tilt = glm::length(stick);
  float straight = settings.animatorSpeedStrightModifer.At(std::abs(stick.y));
  if (stick.y < 0) straight *= settings.backAnimatorThreshold;
  const float side = settings.sidewalkAnimatorThreshold * stick.x;
  float magnitude = glm::length(Vec2(side, straight));

  const bool isSlowing = m_hands && m_hands->GetFloat("MoveMagnitude") > magnitude;
  const float dampTime = isSlowing ? settings.backMoveAnimationDumpTime : settings.forwardMoveAnimationDumpTime;
  if (!MayRun(stride)) StopRunningAnimation();
  if (SprintShare() < 1) magnitude = straight = std::min(magnitude, settings.runningThreshold);

  if (m_animation) {
    m_animation->AnimateSpeedLocal({.straight = straight,
                                    .side = side,
                                    .magnitude = tilt > settings.minMoveAnimationSpeed ? magnitude : 0,
                                    .rawMagnitude = glm::length(stride.input),
                                    .dampTime = dampTime,
                                    .speedMultiplier = PaceAt(stride.speed),
                                    .hasMoveInput = tilt > 0,
                                    .sprint = m_mover->InSprint()});
  }
  MoveCamera(magnitude, dampTime);
  UpdateRunFov(magnitude);
}

// How fast hands and weapon swing at `speed`.
float FirstPersonGait::PaceAt(float speed) const {
  const Ref<IWeaponController> weapon = Weapon();
  if (!weapon) return 1;
  return weapon->Preset().animationSpeedCurve.At(InverseLerp(0, weapon->Preset().animationMaxSpeed, speed));
}

bool FirstPersonGait::MayRun(const Stride& stride) const {
  constexpr float Forward = 0.9f;
  const float angle = glm::degrees(std::atan2(std::abs(stride.stick.x), stride.stick.y));
  return glm::length(stride.stick) > Forward && angle < m_mover->playerContainer->maxForwardAngle && !IsTargetFound() &&
         !IsAiming();
}

void FirstPersonGait::UpdateRunFov(float magnitude) {
  constexpr float Hysteresis = 0.01f;
  const float threshold = m_mover->fovChangeThreshold + (m_view == View::Run ? -Hysteresis : Hysteresis);
  const PlayerContainer& preset = *m_mover->playerContainer;
  const PlayerContainer::FOVMoveSettings &start = preset.fovStartSettings, &stop = preset.fovStopSettings;
  if (magnitude > threshold) {
    ChangeFov(View::Run, start.percentFromMax, start.timeChange, start.isSmoothEnd);
  } else {
    ChangeFov(View::Usual, 0, stop.timeChange, stop.isSmoothEnd);
  }
}

void FirstPersonGait::ShowTackle() {
  using enum TackleController::TackleState;
  const TackleContainer& preset = m_tackle->Preset();
  const TackleController::TackleState state = m_tackle->CurrentState();
  const bool isShown = preset.playSprintAnimation;
  ShowStanding({.straight = isShown ? 1.0f : 0, .slide = isShown && state != StandingUp});
  if (state == Crouching) ChangeFov(View::Slide, preset.relativeFOV, preset.FOVChangingTime, preset.FOVSmoothEnd);
  if (state == StandingUp) ChangeFov(View::Usual, 0, preset.FOVChangingTime, preset.FOVSmoothEnd);
}

void FirstPersonGait::ChangeFov(View to, float share, float seconds, bool isSmooth) {
  if (std::exchange(m_view, to) != to && m_fov && !IsAiming()) m_fov->ChangeBaseFOVMax(share, seconds, isSmooth);
}

void FirstPersonGait::ShowStanding(const MoveAnimation& move) {
  if (m_animation) m_animation->AnimateSpeedLocal(move);
  MoveCamera(move.straight, DampTime);
}

void FirstPersonGait::MoveCamera(float speedStraight, float dampTime) {
  if (m_camera) m_camera->SetFloat("SpeedStraight", speedStraight, dampTime, Clock::FrameTime());
}

void FirstPersonGait::StopRunningAnimation() {
  m_sprintStart = Never;
  if (m_allowing) m_mover->EndSprint.Raise();
  m_allowing.Stop();
  m_allowing = StartRoutine(AllowRunning());
}

Routine FirstPersonGait::AllowRunning() {
  co_await nextFrame();
  m_sprintStart = Clock::Now();
  if (m_state->CurrentState() != Dash) m_mover->StartSprint.Raise(m_mover->playerContainer->sprintDelay);
}

float FirstPersonGait::SprintShare() const {
  const float delay = m_mover->playerContainer->sprintDelay;
  const auto since = static_cast<float>(Clock::Now() - m_sprintStart);
  return since >= delay ? 1 : std::max(since, 0.0f) / delay;
}

void FirstPersonGait::Land(float fallTime) {
  for (const Ref<UFPSCustomCharacterBehaviour>& behaviour : m_behaviours) {
    if (behaviour) behaviour->OnGrounded(fallTime);
  }
}

void FirstPersonGait::OnDamage(const PlayerDamageEventData& damage) {
  if (damage.WeaponSlotType != WeaponSlotType::Ability) return;
  const float power = std::clamp(damage.Distance() / 3, 0.0f, 1.0f) * 0.1f;
  for (const Ref<UFPSCustomCharacterBehaviour>& behaviour : m_behaviours) {
    if (behaviour) behaviour->OnExplosion(power);
  }
}

void FirstPersonGait::OnStunnedChanged(bool stunned) {
  if (stunned) return StartJumpPose(/*fromPad=*/false);
  FinishJumpPose();
  OnPlayerStateChanged(m_state->CurrentState());
}

void FirstPersonGait::OnPlayerStateChanged(PlayerState state) {
  if (m_player->IsStunned()) return;
  if (state == Idle && m_jumpOrFall) FinishJumpPose();
  if (state == Jumping || state == JumpPad) StartJumpPose(/*fromPad=*/state == JumpPad);
}

void FirstPersonGait::StartJumpPose(bool fromPad) {
  m_jumpOrFall = true;
  if (m_animation) m_animation->AnimateJumpStart(fromPad);
}

void FirstPersonGait::FinishJumpPose() {
  m_jumpOrFall = false;
  if (m_animation) m_animation->AnimateJumpFinish();
}

}  // namespace game
