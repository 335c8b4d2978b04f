#include "game/gui/widgets/scrolling/CustomHorizontalScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"

namespace game {
namespace {

// Sensitivity and magnet are tuned for 60 frames a second; this makes others turn the ring as far.
float FramesAtSixty() { return Clock::FrameTime() * 60; }

}  // namespace

bool CustomHorizontalScroller::HighVelocity() const {
  return !m_isDragged && std::abs(m_velocity) >= m_highVelocityThreshold;
}

void CustomHorizontalScroller::SetMagnetPosition(float value) {
  m_magnetPosition = std::clamp(value, 0.0f, 1.0f);
  m_useMagnet = true;
}

void CustomHorizontalScroller::SetPosition(float value) {
  NormalizedValue = value;
  SetMagnetPosition(value);
}

void CustomHorizontalScroller::OnPointerDown(PointerEvent& pointer) {
  m_startClickTime = Clock::Now();
  m_startClickPos = pointer.position;
  m_isDragged = true;
  m_useMagnet = false;
  m_dragDelta = 0;
}

void CustomHorizontalScroller::OnDrag(PointerEvent& pointer) {
  const Vec2 delta = pointer.delta;
  m_dragDelta = delta.x > delta.y ? std::copysign(glm::length(delta), delta.x) : delta.x;
}

void CustomHorizontalScroller::OnEndDrag(PointerEvent&) {
  m_dragDelta = 0;
  m_velocity *= m_dragForce;
  m_isDragged = false;
  m_useMagnet = true;  // also after a slow drag, or it would rest between two places
  const bool isShort = Clock::Now() - m_startClickTime < m_smallScrollTime;
  if (isShort && !HighVelocity()) ScrollToNext.Raise(m_velocity < 0 ? -1.0f : 1.0f);
}

void CustomHorizontalScroller::OnPointerUp(PointerEvent& pointer) {
  m_isDragged = false;
  const Vec2 moved = pointer.position - m_startClickPos;
  const bool isShort = Clock::Now() - m_startClickTime <= m_clickTime;
  if (isShort && glm::dot(moved, moved) <= m_clickThreshold) Click.Raise(pointer.position);
}

void CustomHorizontalScroller::OnLateFrame() {
  if (Clock::FrameTime() > 0) m_isDragged ? Follow() : RunOn();
}

void CustomHorizontalScroller::Follow() {
  constexpr float ReferenceWidth = 1920;
  const Device& device = Device::Current();
  const float inches = m_dragDelta * ReferenceWidth / (device.dpi * static_cast<float>(device.screenWidth));
  m_velocity = -inches / FramesAtSixty();
  m_dragDelta = 0;
  Turn(m_velocity * m_sensitivity);
}

void CustomHorizontalScroller::RunOn() {
  constexpr float MagnetBrake = 8;
  float friction = 1 / m_inertia, pull = 0;
  if (m_useMagnet && !HighVelocity()) {
    pull = m_magnetPosition - NormalizedValue;
    pull = (pull - std::round(pull)) * m_decelerationRate * FramesAtSixty();  // the short way round
    friction *= MagnetBrake;
  }
  m_velocity += pull - m_velocity * std::min(Clock::FrameTime() * friction, 1.0f);
  Turn(m_velocity);
}

void CustomHorizontalScroller::Turn(float perSecond) {
  NormalizedValue += Clock::FrameTime() * perSecond;
  NormalizedValue -= std::floor(NormalizedValue);
  if (NormalizedValue >= 1) NormalizedValue = 0;  // a tiny step below 0 rounds up to it
}

static const Registered<CustomHorizontalScroller> registered;

}  // namespace game
