#include "game/battle/objects/ForceJumpPadController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/player/PlayerStateController.h"

namespace game {

void ForceJumpPadController::OnCreate() { m_body = Object().Find<CharacterController>(); }

Vec3 ForceJumpPadController::Feet() const {
  return Object().Position() + m_body->center - Vec3(0, m_body->height / 2, 0);
}

void ForceJumpPadController::SetRoute(Route route) {
  m_route = std::move(route);
  m_beside = Feet() - m_route.points.front();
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
  constexpr float Step = 1 / 60.0f;
  InSteps(Step, [this] { m_progress += Clock::FrameTime() * m_route.speed * m_route.curve.At(m_progress / Last); });
  const auto behind = std::min(static_cast<std::size_t>(m_progress), Last - 1);
  const Vec3 onArc = Lerp(m_route.points[behind], m_route.points[behind + 1], m_progress - static_cast<float>(behind));
  constexpr float PointsToTheArc = 10;
  m_body->Move(onArc + Lerp(m_beside, Vec3(0), m_progress / PointsToTheArc) - Feet());
}

}  // namespace game
