#include "game/gui/widgets/scrolling/ScrollSwipeControl.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"

namespace game {
namespace {

constexpr float ReferenceResolution = 1280;  // thresholds are for a screen of this width

}  // namespace

void ScrollSwipeControl::SetTargetVerticalNormalizedPosition(float position) {
  m_targetValue = std::clamp(position, 0.0f, 1.0f);
}

void ScrollSwipeControl::OnEnable() { m_targetValue = m_scrollToObserve->Position().y; }

void ScrollSwipeControl::OnFrame() {
  const Vec2 now = m_scrollToObserve->Position();
  if (now.y == m_targetValue) return;
  const float next = Lerp(now.y, m_targetValue, Clock::FrameTime() * m_swipeSpeed);
  m_scrollToObserve->SetPosition({now.x, std::abs(next - m_targetValue) < 0.001f ? m_targetValue : next});
}

void ScrollSwipeControl::OnBeginDrag(PointerEvent& pointer) { m_dragStartPosition = pointer.position; }

void ScrollSwipeControl::OnDrag(PointerEvent& pointer) {
  if (std::abs(pointer.delta.x) >= std::abs(pointer.delta.y)) {
    m_dragStartPosition = pointer.position;
    return;
  }
  const float scale = ReferenceResolution / static_cast<float>(Device::Current().screenWidth);
  const float way = (pointer.position.y - m_dragStartPosition.y) * scale;
  if (std::abs(way) <= m_dragThreshold * m_dragThreshold) return;
  m_targetValue = way > 0 ? 0 : 1;
  m_dragStartPosition = pointer.position;
}

static const Registered<ScrollSwipeControl> registered;

}  // namespace game
