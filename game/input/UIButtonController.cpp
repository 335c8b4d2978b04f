#include "game/input/UIButtonController.h"

#include <utility>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"

namespace game {

void UIButtonController::Press() {
  if (m_isPressed || !IsActiveAndEnabled()) return;
  m_isPressed = true;
  Tell();
}

void UIButtonController::Release() {
  if (!std::exchange(m_isPressed, false)) return;
  m_finger = Nobody;
  m_resting.clear();
  eventPress.Raise(false);
}

void UIButtonController::OnPointerDown(PointerEvent& pointer) {
  const bool isByKey = m_isPressed && m_resting.empty();
  if (isByKey) return;
  m_resting.push_back(pointer.id);
  if (m_finger != Nobody) return;
  m_isPressed = true;
  m_isDecided = false;
  m_finger = pointer.id;
  m_heldFor = m_dragged = 0;
  if (m_instantPress) Tell();
}

void UIButtonController::OnPointerUp(PointerEvent& pointer) {
  if (std::erase(m_resting, pointer.id) == 0) return;
  if (pointer.id == m_finger) {
    if (!m_isDecided) Tell();  // a quick tap
    m_finger = Nobody;
  }
  if (m_resting.empty()) Release();
}

void UIButtonController::OnFrame() {
  if (!m_isPressed || m_isDecided) return;
  if (const Touch* touch = Input::Current().FindTouch(m_finger)) m_dragged += glm::dot(touch->delta, touch->delta);
  m_heldFor += Clock::FrameTime();
  if (m_dragged > Tolerance()) {
    m_isDecided = true;
  } else if (m_heldFor >= m_waitTime) {
    Tell();
  }
}

void UIButtonController::Tell() {
  m_isDecided = true;
  eventStartClick.Raise();
  eventPress.Raise(true);
}

float UIButtonController::Tolerance() const {
  const float hundredth = float(Device::Current().screenHeight) / 100;
  return m_useFixedDragThreshold ? m_maxDragDistance : hundredth * hundredth;
}

static const Registered<UIButtonController> registered;

}  // namespace game
