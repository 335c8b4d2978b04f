#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

const Registered<Slider> registeredSlider;
const Registered<ScrollView> registeredScrollView;

constexpr float WheelStep = 60;   // canvas units for each step of the wheel
constexpr float WheelHaste = 15;  // the higher, the sooner the content arrives where the wheel sends it

// Stretches the element between two places, given as shares of its parent's width.
void Stretch(const Ref<UiRect>& rect, float from, float to) {
  if (rect) rect->SetAnchors({from, rect->AnchorMin().y}, {to, rect->AnchorMax().y});
}

// How far the content gives way when a finger pulls it `over` its edge: less and less, never out of the view.
float GiveWay(float over, float view) {
  return std::copysign((1 - 1 / (std::abs(over) * 0.55f / view + 1)) * view, over);
}

}  // namespace

float Slider::Allowed(float value) const {
  if (!std::isfinite(value)) return m_value;
  return std::clamp(wholeNumbers ? std::round(value) : value, m_min, m_max);
}

void Slider::SetQuietly(float value) { m_value = Allowed(value); }

void Slider::Set(float value) {
  const float allowed = Allowed(value);
  if (allowed == m_value) return;
  m_value = allowed;
  changed.Raise(allowed);
}

void Slider::SetRange(float min, float max) {
  m_min = min;
  m_max = std::max(min, max);
  Set(m_value);
}

void Slider::Follow(const PointerEvent& pointer) {
  const UiRect& track = *RectOf(handle ? *handle->Object().Parent() : Object());
  const std::optional<Vec2> at = track.ToLocal(pointer.position);
  const Rect area = track.Area();
  if (at && area.size.x > 0 && IsInteractable()) Set(Lerp(m_min, m_max, (at->x - area.min.x) / area.size.x));
}

void Slider::OnPointerDown(PointerEvent& pointer) {
  Widget::OnPointerDown(pointer);
  Follow(pointer);
}

void Slider::OnDrag(PointerEvent& pointer) { Follow(pointer); }

void Slider::KeepUp() {
  Widget::KeepUp();
  const float part = InverseLerp(m_min, m_max, m_value);
  Stretch(fill, 0, part);
  Stretch(handle, part, part);
}

const UiRect& ScrollView::View() const { return *RectOf(*content->Object().Parent()); }

Vec2 ScrollView::Hidden() const { return glm::max(content->Size() - View().Size(), Vec2(0)); }

Vec2 ScrollView::Allowed(Vec2 position) const {
  return Movement == MovementType::Unrestricted ? position : glm::clamp(position, Vec2(0), Vec2(1));
}

// Follows from the content's corners in the view's space, so the content may have any anchors.
Vec2 ScrollView::Position() const {
  if (m_wanted) return *m_wanted;
  const Rect shown = View().Area(), area = content->Area();
  const Vec2 hidden = Hidden(), low = Vec2(content->Object().LocalPosition()) + area.min;
  Vec2 position(0, 1);
  for (int axis : {0, 1}) {
    if (hidden[axis] > 0) position[axis] = (shown.min[axis] - low[axis]) / hidden[axis];
  }
  return Allowed(position);
}

void ScrollView::SetPosition(Vec2 position) {
  if (!IsFinite(position)) return;
  position = Allowed(position);
  Place(position);
  m_wanted = position;
}

void ScrollView::Place(Vec2 position) {
  const Rect shown = View().Area(), area = content->Area();
  const Vec2 hidden = Hidden(), now = Vec2(content->Object().LocalPosition()) + area.min;
  Vec2 low = shown.min - hidden * position;
  for (int axis : {0, 1}) {
    if (hidden[axis] > 0 && m_over[axis] != 0) low[axis] += GiveWay(m_over[axis], shown.size[axis]);
  }
  // Content smaller than the view stands in the view's upper left corner.
  if (area.size.y < shown.size.y) low.y = shown.min.y + shown.size.y - area.size.y;
  if (!horizontal) low.x = now.x;
  if (!vertical) low.y = now.y;
  if (low != now) content->SetAnchoredPosition(content->AnchoredPosition() + low - now);
}

// How far the content is moved from the position that shows its lower left corner, in canvas units; below 0: left or
// down.
Vec2 ScrollView::Offset() const { return -Position() * Free(); }

void ScrollView::GlideTo(Vec2 position) {
  m_ahead = -glm::clamp(position, Vec2(0), Vec2(1)) * Free() - Offset();
  m_glide = Vec2(0);
}

Vec2 ScrollView::Free() const { return Hidden() * Vec2(horizontal, vertical); }

Vec2 ScrollView::MoveBy(Vec2 canvasUnits) {
  const Vec2 free = Free(), wish = Offset() + canvasUnits;
  Vec2 position = Position();
  for (int axis : {0, 1}) {
    if (free[axis] > 0) position[axis] = -wish[axis] / free[axis];
  }
  SetPosition(position);
  if (Movement == MovementType::Clamped) return Vec2(0);
  return (Allowed(position) - position) * free;
}

void ScrollView::OnDisable() { m_glide = m_over = Vec2(0); }
void ScrollView::OnPotentialDrag(PointerEvent&) { m_glide = m_ahead = Vec2(0); }

void ScrollView::OnDrag(PointerEvent& pointer) {
  if (Locked) return;
  const std::optional<Vec2> now = View().ToLocal(pointer.position);
  const std::optional<Vec2> before = View().ToLocal(pointer.position - pointer.delta);
  if (!now || !before) return;
  m_over = MoveBy(m_over + *now - *before);
  const float time = Clock::RealFrameTime();
  if (time > 0) m_glide = glm::mix(m_glide, (*now - *before) / time, 0.5f);
  m_movedAt = Clock::RealNow();
}

void ScrollView::OnEndDrag(PointerEvent&) {
  if (IsResting(m_movedAt) || !inertia.Condition) m_glide = Vec2(0);
}

void ScrollView::OnPointerScroll(PointerEvent& pointer) {
  if (Locked) return;
  const Vec2 free = Free(), offset = Offset();
  const Vec2 by = free.y > 0 ? -pointer.scroll : Vec2(pointer.scroll.y, 0);
  m_ahead = glm::clamp(offset + m_ahead + by * WheelStep * ScrollSensitivity, -free, Vec2(0)) - offset;
}

// Moves the content on after a flick or a turn of the wheel, and back after a pull over its edge.
void ScrollView::RunOn() {
  const float time = Clock::RealFrameTime();
  if (m_ahead != Vec2(0)) {
    const Vec2 step = glm::length(m_ahead) > 0.5f ? m_ahead * std::min(time * WheelHaste, 1.0f) : m_ahead;
    m_ahead -= step;
    MoveBy(step);
  }
  if (IsDragged(Object())) return;
  for (int axis : {0, 1}) {
    if (m_over[axis] == 0) continue;
    m_over[axis] = SmoothDamp(m_over[axis], 0, m_glide[axis], Elasticity, time);
    if (std::abs(m_over[axis]) < 0.5f) m_over[axis] = m_glide[axis] = 0;
  }
  if (glm::length(m_glide) <= 1) return;
  const Vec2 isFree(m_over.x == 0, m_over.y == 0);
  m_over += MoveBy(m_glide * isFree * time);
  m_glide *= glm::mix(Vec2(1), Vec2(std::pow(inertia.Value, time)), isFree);
}

void ScrollView::KeepUp() {
  RunOn();
  const Vec2 position = Position();
  m_wanted.reset();
  Place(position);
  if (m_shown == position) return;
  const bool isFirst = std::exchange(m_shown, position).x < 0;
  if (!isFirst) changed.Raise(position);
}

}  // namespace engine
