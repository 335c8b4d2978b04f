#include "game/input/Joystick.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/ui/UiRect.h"
#include "game/data/settings/SettingsModel.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/input/IConfigurableElement.h"

namespace game {
namespace {

constexpr float RefScreenWidth = 1280;

Global<std::map<std::string, float, std::less<>>> axes;

float UnitsPerPixel() { return RefScreenWidth / float(Device::Current().screenWidth); }

bool HasTouch(bool (*isWanted)(float x, float middle)) {
  const float middle = float(Device::Current().screenWidth) * 0.5f;
  return std::ranges::any_of(Input::Current().Touches(),
                             [&](const Touch& touch) { return isWanted(touch.position.x, middle); });
}

}  // namespace

float Joystick::GetAxis(std::string_view name) {
  const auto found = axes->find(name);
  return found == axes->end() ? 0 : found->second;
}

void Joystick::SetAxis(std::string_view name, float value) { axes->insert_or_assign(std::string(name), value); }

bool Joystick::HasLeftSideTouches() {
  return HasTouch([](float x, float middle) { return x < middle; });
}

bool Joystick::HasRightSideTouches() {
  return HasTouch([](float x, float middle) { return x > middle; });
}

void Joystick::OnCreate() {
  if (m_background) m_home = m_background->AnchoredPosition();
  if (m_useSettings) SettingsModel::Instance().SettingsChanged += {this, &Joystick::SettingsChnaged};
  SettingsChnaged();
}

void Joystick::OnStart() {
  if (m_background) m_middle = Vec2(m_background->Object().Position());
}

bool Joystick::Dynamic() const {
  return m_useSettings ? SettingsModel::Instance().CurrentConfig().DynamicJoystick : m_dynamic;
}

float Joystick::Radius() const {
  constexpr float Bare = 100;  // for a stick without graphics
  return (HasGraphics() ? m_background->Size().x : Bare) * 0.5f * m_genericData->touchOffset;
}

Vec2 Joystick::CurrentInputNormalized() const { return m_currentInput / Radius(); }

Vec2 Joystick::FingerAt(Vec2 way) const {
  constexpr float WithinTheRim = 0.99f;
  const std::array<Vec3, 4> corners = RectOf(Object())->WorldCorners();
  return Vec2(corners[0] + corners[2]) * 0.5f + way * (WithinTheRim * Radius() / m_sensetivity / UnitsPerPixel());
}

void Joystick::OnPointerDown(PointerEvent& pointer) {
  if (IsOfAnother(pointer)) return;
  if (HasGraphics()) {
    if (Dynamic()) {
      m_background->Object().SetPosition(Vec3(pointer.position, 0));
    } else {
      m_background->SetAnchoredPosition(m_confElement ? m_confElement->AnchoredPosition() : m_home);
    }
  }
  m_dragging = false;
  m_pointerId = pointer.id;
  m_beginDragPosition = m_mode == JoysticMode::Fixed ? m_middle : pointer.position;
  OnDrag(pointer);
  if (m_autoVisibility) SetVisible(true);
}

void Joystick::OnDrag(PointerEvent& pointer) {
  if (IsOfAnother(pointer)) return;
  if (!ContainsPointer()) return ResetTouch();
  const Vec2 offset = Follow(pointer);
  if (HasGraphics()) m_knob->Object().SetLocalPosition(Vec3(offset, 0));
  m_dragging = m_dragging || HasLeftDeadZone(pointer);
  if (m_dragging) m_currentInput = StickMotion::WithoutDeadZones(offset, *m_genericData);
  SetAxis(m_horizontalAxisName, CurrentInputNormalized().x);
  SetAxis(m_verticalAxisName, CurrentInputNormalized().y);
  m_lastInputFrame = Clock::Frame();
}

Vec2 Joystick::Follow(const PointerEvent& pointer) {
  const Vec2 moved = pointer.delta * UnitsPerPixel() * m_sensetivity;
  if (m_mode == JoysticMode::Offset) return m_motion.Follow(moved, *m_genericData, Radius(), Clock::Now());
  const Vec2 offset = m_mode == JoysticMode::Delta ? moved : pointer.position - m_middle;
  return Vec2(ClampLength(Vec3(offset, 0), Radius()));
}

bool Joystick::HasLeftDeadZone(const PointerEvent& pointer) const {
  const Vec2 way = glm::abs(pointer.position - m_beginDragPosition) * UnitsPerPixel();
  return way.x >= m_minDragDelta.x || way.y >= m_minDragDelta.y;
}

void Joystick::OnPointerExit(PointerEvent& pointer) {
  if (m_stopTouchOnPointerExit) Lift(pointer);
}

void Joystick::ResetTouch() {
  if (m_background) m_background->SetAnchoredPosition(Home());
  Rest();
  m_motion.Reset();
  if (m_autoVisibility && Object().IsActive()) SetVisible(!Dynamic());
  m_pointerId = Nobody;
  m_dragging = false;
  if (HasGraphics()) m_knob->Object().SetPosition(m_background->Object().Position());
}

Vec2 Joystick::Home() const {
  if (!m_confElement) return m_home;
  return Dynamic() ? m_confElement->DefaulfAncoredPosition() : m_confElement->AnchoredPosition();
}

// In Delta mode a finger that rests doesn't push.
void Joystick::OnLateFrame() {
  if (m_mode == JoysticMode::Delta && Clock::Frame() > m_lastInputFrame + 1) Rest();
}

void Joystick::Rest() {
  m_currentInput = Vec2(0);
  for (const std::string& axis : {m_horizontalAxisName, m_verticalAxisName}) RestAxis(axis);
}

void Joystick::SettingsChnaged() {
  if (m_autoVisibility) SetVisible(!Dynamic());
}

void Joystick::SetVisible(bool visible, bool forceNoTransition) {
  if (!m_targetGroup) return;
  if (forceNoTransition || m_genericData->instantTransition || !IsActiveAndEnabled()) {
    m_targetGroup->SetVisible(visible);
  } else {
    m_targetGroup->CrossFadeAlpha(visible ? 1 : 0, m_genericData->transitionSpeed);
  }
}

static const Registered<Joystick> registered;

}  // namespace game
