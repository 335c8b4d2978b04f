#include "game/player/movement/TackleController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/physics/CharacterController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerStateController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {

using enum PlayerStateController::PlayerState;

// The preset's values for one state.
struct TackleController::Phase {
  float seconds;
  const Curve &speed, &cameraSensReduction;
  float minVerticalCamAngle, maxHorizontalCamAngle;
};

TackleController::Phase TackleController::Current() const {
  const TackleContainer& p = *m_preset;
  switch (m_state) {
    case TackleState::Crouching:
      return {p.crouchingTime, p.crouchingSpeedCurve, p.crouchingCameraSensReductionCurve,
              p.crouchingMinVerticalCamAngle, p.crouchingMaxHorizontalCamAngle};
    case TackleState::StandingUp:
      return {p.standingTime, p.standingSpeedCurve, p.standingCameraSensReductionCurve, p.standingMinVerticalCamAngle,
              p.standingMaxHorizontalCamAngle};
    case TackleState::None:
    case TackleState::Sliding: break;
  }
  return {p.slidingTime, p.slidingSpeedCurve, p.slidingCameraSensReductionCurve, p.slidingMinVerticalCamAngle,
          p.slidingMaxHorizontalCamAngle};
}

float TackleController::Part() const {
  const float seconds = Current().seconds;
  return seconds > 0 ? std::min(m_time / seconds, 1.0f) : 1;
}

void TackleController::OnCreate() {
  m_player = Object().Find<IGamePlayerController>();
  m_body = Object().Find<CharacterController>();
}

bool TackleController::StartTackle() {
  const Ref<PlayerStateController> state = m_player->StateController();
  // Asks m_state, too: a player who slides over an edge is Idle after the landing, while the tackle still goes on.
  const bool isReady = m_state == TackleState::None && m_cooldown <= 0;
  if (!m_player->IsInitialized() || !isReady || state->CurrentState() != Idle) return false;
  state->SetState(Tackle);
  m_player->View()->Call<&TackleController::TackleTPS>(To::Others);
  m_interrupted = false;
  m_standingHeight = m_body->height;
  m_standingEyes = m_player->CameraInfo()->cameraHolder->LocalPosition().y;
  Enter(TackleState::Crouching);
  SetHeight(m_preset->crouchingHeightCurve.At(0));
  TackleStarted.Raise();
  return true;
}

bool TackleController::InterruptTackle() {
  if (!m_preset->isSlidingInterruptable || m_interrupted) return false;
  m_player->View()->Call<&TackleController::InterruptTackleTPS>(To::Others);
  return m_interrupted = true;
}

void TackleController::Advance() {
  using enum TackleState;
  m_cooldown = std::max(m_cooldown - Clock::FrameTime(), 0.0f);
  if (m_state == None) return;
  m_time += Clock::FrameTime();
  const TackleContainer& preset = *m_preset;
  const float part = Part();
  const bool isOver = part == 1 || (m_state == Sliding && m_interrupted);
  if (m_state == Crouching) {
    SetHeight(preset.crouchingHeightCurve.At(part));
    SetCameraHeight(Lerp(m_standingEyes, preset.slidingCameraY, part));
    if (isOver) Enter(Sliding);
  } else if (m_state == Sliding) {
    if (isOver) Enter(StandingUp);
  } else {
    SetHeight(isOver ? m_standingHeight : preset.standingHeightCurve.At(part));
    SetCameraHeight(Lerp(preset.slidingCameraY, m_standingEyes, part));
    if (isOver) Finish();
  }
}

void TackleController::Finish() {
  m_player->View()->Call<&TackleController::InterruptTackleTPS>(To::Others);
  Enter(TackleState::None);
  m_cooldown = m_preset->cooldownTime;
  TackleFinished.Raise();
  // Leaves other states alone: a player who died on the way must stay dead.
  const Ref<PlayerStateController> state = m_player->StateController();
  if (state->CurrentState() == Tackle) state->SetState(Idle);
}

void TackleController::Enter(TackleState state) {
  m_state = state;
  m_time = 0;
  TackleStateChanged.Raise(state);
}

void TackleController::SetHeight(float height) {
  m_body->height = height;
  m_heightOffset = (m_standingHeight - height) / 2;
}

void TackleController::SetCameraHeight(float height) {
  SceneObject& holder = *m_player->CameraInfo()->cameraHolder;
  const Vec3 now = holder.LocalPosition();
  holder.SetLocalPosition({now.x, height, now.z});
}

float TackleController::CurrentSpeed() const {
  if (m_state == TackleState::None) return 0;
  const Phase phase = Current();
  const auto scene = FindController<IBattleSceneController>();
  return scene->PlayerPreset().speedRun * phase.speed.At(m_time / phase.seconds);
}

float TackleController::CurrentRotationSpeed() const {
  return m_state == TackleState::Sliding ? m_preset->slidingRotationSpeedCurve.At(m_time / m_preset->slidingTime) : 0;
}

float TackleController::CurrentCameraTilt() const {
  using enum TackleState;
  const float down = m_preset->crouchingCameraRotationTilt, up = m_preset->standingCameraRotationTilt;
  switch (m_state) {
    case Crouching: return down * Part();
    case Sliding: return down;
    case StandingUp: return down + up * Part();
    case None: break;
  }
  return 0;
}

float TackleController::CurrentMinVerticalAngle() const { return Current().minVerticalCamAngle; }
float TackleController::CurrentMaxHorizontalAngle() const { return Current().maxHorizontalCamAngle; }

float TackleController::GetCameraSensReduction(float angle) const {
  if (m_state == TackleState::None) return 1;
  const Phase phase = Current();
  return phase.cameraSensReduction.At(std::abs(angle) / phase.maxHorizontalCamAngle);
}

void TackleController::ListCalls(Calls& calls) {
  calls.On<From::Controller, &TackleController::TackleTPS, &TackleController::InterruptTackleTPS>();
}

void TackleController::TackleTPS() {
  if (const auto animation = m_player->AnimationSyncController()) animation->AnimateTackle(true);
  m_interrupted = false;
  m_stopping.Stop();
  m_stopping = StartRoutine(StopByItself());
}

void TackleController::InterruptTackleTPS() {
  if (m_interrupted) return;
  m_interrupted = true;
  m_stopping.Stop();
  if (const auto animation = m_player->AnimationSyncController()) animation->AnimateTackle(false);
}

// Ends the slide on this copy if the player's client has left in the middle of it.
Routine TackleController::StopByItself() {
  co_await seconds(m_preset->crouchingTime + m_preset->slidingTime + m_preset->standingTime);
  m_stopping = {};
  InterruptTackleTPS();
}

static const Registered<TackleController> registered;

}  // namespace game
