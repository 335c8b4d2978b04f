#include "game/battle/objects/ForceJumpPadController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/player/PlayerStateController.h"

namespace game {

void ForceJumpPadController::OnCreate() {
  BaseGameObject::OnCreate();
  m_body = Object().Find<CharacterController>();
}

void ForceJumpPadController::OnFrame() {
  constexpr auto Last = std::tuple_size_v<JumpArc> - 1;
  const auto state = Object().Find<PlayerStateController>();
  const bool isCarried = state && state->CurrentState() == PlayerStateController::PlayerState::JumpPad;
  if (!isCarried || m_progress >= Last) {
    Destroy();
    Enable(false);
    return m_route.onDestroy();
  }
  m_progress += Clock::FrameTime() * m_route.speed * m_route.curve.At(m_progress / Last);
  const auto behind = std::min(static_cast<std::size_t>(m_progress), Last - 1);
  const Vec3 feet = Lerp(m_route.points[behind], m_route.points[behind + 1], m_progress - static_cast<float>(behind));
  m_body->Move(feet + Vec3(0, m_body->height / 2, 0) - m_body->center - Object().Position());
}

}  // namespace game
