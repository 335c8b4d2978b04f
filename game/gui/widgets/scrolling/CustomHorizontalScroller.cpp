#include "game/gui/widgets/scrolling/CustomHorizontalScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"

namespace game {
namespace {

constexpr float TunedFor = 60;  // frames a second at which sensitivity and magnet were tuned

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
  m_movedAt = Clock::RealNow();
  m_dragDelta = delta.x > delta.y ? std::copysign(glm::length(delta), delta.x) : delta.x;
}

void CustomHorizontalScroller::OnEndDrag(PointerEvent&) {
  m_dragDelta = 0;
  m_velocity *= m_dragForce;
  m_isDragged = false;
  m_useMagnet = true;  // also after a slow drag, or the ring would rest between two places
  if (HeldFor() < m_smallScrollTime && !HighVelocity()) ScrollToNext.Raise(m_velocity < 0 ? -1.0f : 1.0f);
}

// How long the finger was down. The last frame doesn't count: the finger may have left at any moment of it.
float CustomHorizontalScroller::HeldFor() const {
  return static_cast<float>(Clock::Now() - m_startClickTime) - Clock::FrameTime();
}

void CustomHorizontalScroller::OnPointerUp(PointerEvent& pointer) {
  m_isDragged = false;
  const Vec2 moved = pointer.position - m_startClickPos;
  if (HeldFor() <= m_clickTime && glm::dot(moved, moved) <= m_clickThreshold) Click.Raise(pointer.position);
}

void CustomHorizontalScroller::OnLateFrame() {
  const float time = Clock::FrameTime();
  if (time <= 0) return;
  if (m_isDragged) return Follow(time);
  // A long frame is split into steps: in one step the magnet would throw the ring past its place.
  constexpr float LongestStep = 1.0f / 30;
  const float steps = std::ceil(time / LongestStep);
  for (float i = 0; i < steps; ++i) RunOn(time / steps);
}

void CustomHorizontalScroller::Follow(float time) {
  // Keeps m_velocity while the finger has only just stopped: if it lifts now, the ring runs on at that velocity.
  if (m_dragDelta == 0 && !IsResting(m_movedAt)) return;
  constexpr float ReferenceWidth = 1920;
  const Device& device = Device::Current();
  const float inches = m_dragDelta * ReferenceWidth / (device.dpi * static_cast<float>(device.screenWidth));
  m_velocity = -inches / (time * TunedFor);
  m_dragDelta = 0;
  Turn(m_velocity * m_sensitivity * time);
}

void CustomHorizontalScroller::RunOn(float time) {
  constexpr float MagnetBrake = 8;
  float friction = 1 / m_inertia, pull = 0;
  if (m_useMagnet && !HighVelocity()) {
    pull = m_magnetPosition - NormalizedValue;
    pull = (pull - std::round(pull)) * m_decelerationRate * time * TunedFor;  // the short way round the ring
    friction *= MagnetBrake;
  }
  m_velocity += pull - m_velocity * std::min(time * friction, 1.0f);
  Turn(m_velocity * time);
}

void CustomHorizontalScroller::Turn(float by) {
  NormalizedValue += by;
  NormalizedValue -= std::floor(NormalizedValue);
  if (NormalizedValue >= 1) NormalizedValue = 0;  // a value barely below 0 has been rounded up to 1
}

static const Registered<CustomHorizontalScroller> registered;

}  // namespace game
