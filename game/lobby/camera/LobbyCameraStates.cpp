#include "game/lobby/camera/LobbyCameraStates.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/foundation/ControllersManager.h"
#include "game/input/cameras/CameraDamper.h"
#include "game/lobby/ILobbyInputController.h"

namespace game {

OrbitState::OrbitState(const Settings& settings)
    : m_settings(settings), m_input(FindController<ILobbyInputController>()),
      m_lookAngleV(settings.data->lookContainer.defaultAngle) {}

OrbitState::Touching OrbitState::Look(InputTrigger side) const {
  const InputChecker &left = *m_settings.left, &right = *m_settings.right;
  if (side == InputTrigger::None) return {};
  if (side == InputTrigger::Both) {
    return {.hasInput = left.HasInput() || right.HasInput(),
            .last = std::max(left.LastInputTime(), right.LastInputTime()),
            .start = std::min(left.StartInputTime(), right.StartInputTime())};
  }
  const InputChecker& one = side == InputTrigger::Left ? left : right;
  return {.hasInput = one.HasInput(), .last = one.LastInputTime(), .start = one.StartInputTime()};
}

void OrbitState::OnLateUpdate() {
  // Begins behind the character. In the constructor it was too early: a spawn point turns the character after that.
  if (!std::exchange(m_hasBegun, true)) m_lookAngleH = ToEuler(m_settings.target->Rotation()).y;
  Turn();
  TurnBack();
  m_rotation = FromEuler({m_lookAngleV, m_lookAngleH, 0});
  const Vec3 offset = Offset();
  m_position = m_settings.target->Position() + Vec3(0, offset.y, 0) - m_rotation * Vec3(offset.x, 0, offset.z);
  if (m_settings.damper) m_position += m_settings.damper->CalculateOffset();
}

void OrbitState::Turn() {
  constexpr float DegreesPerSpeed = 40, Decay = 19, Steepest = 60;
  const float frame = Clock::FrameTime();
  if (m_input) m_speed += Vec2(m_input->GetViewRotation()) * frame;
  m_lookAngleV = std::clamp(m_lookAngleV + m_speed.x * DegreesPerSpeed, -Steepest, Steepest);
  m_lookAngleH += m_speed.y * DegreesPerSpeed;
  m_speed *= 1 - std::min(frame * Decay, 1.0f);
}

// Turns the camera behind the character, once nobody has touched the screen for a while.
void OrbitState::TurnBack() {
  const LookContainer& look = m_settings.data->lookContainer;
  const Touching touching = Look(look.inputTrigger);
  if (touching.hasInput || Clock::Now() - touching.last <= look.inputTimeThreshold) return;
  const float share = ShareOfFrame(look.transitionSpeed);
  m_lookAngleV = LerpAngle(m_lookAngleV, look.defaultAngle, share);
  m_lookAngleH = LerpAngle(m_lookAngleH, ToEuler(m_settings.target->Rotation()).y, share);
}

Vec3 OrbitState::Offset() {
  const OffsetContainer& offset = m_settings.data->offsetContainer;
  const Touching touching = Look(offset.inputTrigger);
  const double since = Clock::Now() - (touching.hasInput ? touching.start : touching.last);
  if (since > offset.inputTimeThreshold) {
    m_offsetXFactor +=
        Clock::FrameTime() * (touching.hasInput ? -offset.transitionSpeedToInput : offset.transitionSpeedToDefault);
    m_offsetXFactor = std::clamp(m_offsetXFactor, 0.0f, 1.0f);
  }
  return Lerp(offset.inputOffset, offset.defaultOffset, offset.transitionModifer.At(m_offsetXFactor));
}

void CharacterEditorState::OnLateUpdate() {
  m_position = m_target->ToWorld(m_data->characterEditorCameraPositionOffset);
  const Vec3 look = m_target->ToWorld(m_data->characterEditorLookPointOffset) - m_position;
  if (look != Vec3(0)) m_rotation = LookRotation(look);
}

// A move takes the square of its `time`: one of 2 takes 4 seconds.
bool CameraMove::Advance(SceneObject& camera, Vec3 from, Quat fromRotation) {
  if (m_data.time <= 0 || !m_target) return false;
  m_currentTime = std::min(m_currentTime + Clock::FrameTime() / m_data.time, m_data.time);
  const float share = m_data.curve.At(m_currentTime / m_data.time);
  const Vec3 goal = m_target->ToWorld(m_data.positionOffset);
  const Vec3 look = m_target->ToWorld(m_data.lookPointOffset) - goal;
  camera.SetRotation(Slerp(fromRotation, look == Vec3(0) ? Quat(1, 0, 0, 0) : LookRotation(look), share));
  camera.SetPosition(Slerp(from, goal, share));
  return m_currentTime < m_data.time;
}

}  // namespace game
