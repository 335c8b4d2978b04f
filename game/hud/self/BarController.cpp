#include "game/hud/self/BarController.h"

#include <algorithm>
#include <string>

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"

namespace game {

void BarController::OnCreate() { m_labelCurrentStartColor = m_labelCurrent->color; }

void BarController::SetCurrent(int value) { m_labelCurrent->text = std::to_string(value); }
void BarController::SetMax(int value) { m_labelMax->text = std::to_string(value); }

void BarController::ResizeAnimation(const Pulse& pulse) {
  m_pulse = pulse;
  m_left = 2 * pulse.processTime + pulse.holdOnTime;
}

void BarController::OnFrame() {
  if (!IsAnimationInProcess()) return;
  m_left = std::max(m_left - Clock::FrameTime(), 0.0f);
  const float passed = 2 * m_pulse.processTime + m_pulse.holdOnTime - m_left;
  const float grown = std::min({passed / m_pulse.processTime, m_left / m_pulse.processTime, 1.0f});
  m_labelCurrent->Object().SetLocalScale(Vec3(Lerp(1, m_pulse.maxSizeMulty, grown)));
  m_labelCurrent->color = Lerp(m_labelCurrentStartColor, m_pulse.newColor, grown);
}

static const Registered<BarController> registered;

}  // namespace game
