#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

const Registered<Slider> registeredSlider;
const Registered<Scrollbar> registeredScrollbar;
const Registered<ScrollView> registeredScrollView;

constexpr float WheelStep = 60;  // canvas units
constexpr float GlideLeftASecond = 0.05f;

// Lets the part of the parent between the two marks be covered along one axis.
void Stretch(const Ref<UiRect>& rect, int axis, float from, float to) {
  if (!rect) return;
  Vec2 min = rect->AnchorMin(), max = rect->AnchorMax();
  min[axis] = from;
  max[axis] = to;
  rect->SetAnchors(min, max);
}

// Where along the rectangle the pointer stands, 0 to 1.
std::optional<float> PartAt(const UiRect& rect, Vec2 screenPoint, int axis) {
  const std::optional<Vec2> local = rect.ToLocal(screenPoint);
  const Rect area = rect.Area();
  if (!local || !(area.size[axis] > 0)) return std::nullopt;
  return std::clamp((*local - area.min)[axis] / area.size[axis], 0.0f, 1.0f);
}

const UiRect& TrackOf(const Component& widget, const Ref<UiRect>& handle) {
  const Ref<SceneObject> parent = handle ? handle->Object().Parent() : nullptr;
  const UiRect* track = parent ? RectOf(*parent) : nullptr;
  return track ? *track : *RectOf(widget.Object());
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
  const std::optional<float> part = PartAt(TrackOf(*this, handle), pointer.position, vertical ? 1 : 0);
  if (part && IsInteractable()) Set(Lerp(m_min, m_max, *part));
}

void Slider::OnPointerDown(PointerEvent& pointer) {
  Widget::OnPointerDown(pointer);
  Follow(pointer);
}

void Slider::OnDrag(PointerEvent& pointer) { Follow(pointer); }

void Slider::KeepUp() {
  Widget::KeepUp();
  const float part = InverseLerp(m_min, m_max, m_value);
  Stretch(fill, vertical ? 1 : 0, 0, part);
  Stretch(handle, vertical ? 1 : 0, part, part);
}

void Scrollbar::OnDrag(PointerEvent& pointer) {
  const int axis = vertical ? 1 : 0;
  const UiRect& track = TrackOf(*this, handle);
  const std::optional<float> now = PartAt(track, pointer.position, axis);
  const std::optional<float> before = PartAt(track, pointer.position - pointer.delta, axis);
  if (!now || !before || size >= 1 || !IsInteractable()) return;
  const float moved = std::clamp(value + (*now - *before) / (1 - size), 0.0f, 1.0f);
  if (moved == value) return;
  value = moved;
  changed.Raise(value);
}

void Scrollbar::KeepUp() {
  Widget::KeepUp();
  const float length = std::clamp(size, 0.05f, 1.0f), start = std::clamp(value, 0.0f, 1.0f) * (1 - length);
  Stretch(handle, vertical ? 1 : 0, start, start + length);
}

const UiRect& ScrollView::View() const {
  const Ref<SceneObject> around = content ? content->Object().Parent() : nullptr;
  const UiRect* rect = view ? view.Get() : around ? RectOf(*around) : nullptr;
  return rect ? *rect : *RectOf(Object());
}

Vec2 ScrollView::Hidden() const { return content ? glm::max(content->Size() - View().Size(), Vec2(0)) : Vec2(0); }

// The content's corners in the view's space decide, so it may have any anchors.
Vec2 ScrollView::Position() const {
  if (m_wanted) return *m_wanted;
  const Vec2 hidden = Hidden();
  if (!content) return Vec2(0, 1);
  const Rect shown = View().Area(), area = content->Area();
  const Vec2 low = Vec2(content->Object().LocalPosition()) + area.min;
  Vec2 position(0, 1);
  for (int axis : {0, 1}) {
    if (hidden[axis] > 0) position[axis] = std::clamp((shown.min[axis] - low[axis]) / hidden[axis], 0.0f, 1.0f);
  }
  return position;
}

void ScrollView::SetPosition(Vec2 position) {
  if (!IsFinite(position)) return;
  position = glm::clamp(position, Vec2(0), Vec2(1));
  Place(position);
  m_wanted = position;
}

void ScrollView::Place(Vec2 position) {
  if (!content) return;
  const Rect shown = View().Area(), area = content->Area();
  const Vec2 hidden = Hidden(), now = Vec2(content->Object().LocalPosition()) + area.min;
  Vec2 low = shown.min - hidden * position;
  // What is smaller than the view stands at its upper left corner.
  if (area.size.y < shown.size.y) low.y = shown.min.y + shown.size.y - area.size.y;
  if (!horizontal) low.x = now.x;
  if (!vertical) low.y = now.y;
  if (low != now) content->SetAnchoredPosition(content->AnchoredPosition() + low - now);
}

void ScrollView::MoveBy(Vec2 canvasUnits) {
  const Vec2 hidden = Hidden();
  Vec2 position = Position();
  for (int axis : {0, 1}) {
    if (hidden[axis] > 0) position[axis] -= canvasUnits[axis] / hidden[axis];
  }
  SetPosition(position);
}

void ScrollView::OnPotentialDrag(PointerEvent&) { m_glide = Vec2(0); }
void ScrollView::OnBeginDrag(PointerEvent&) { m_isDragged = true; }

void ScrollView::OnDrag(PointerEvent& pointer) {
  const std::optional<Vec2> now = View().ToLocal(pointer.position);
  const std::optional<Vec2> before = View().ToLocal(pointer.position - pointer.delta);
  if (!now || !before) return;
  MoveBy(*now - *before);
  const float time = Clock::RealFrameTime();
  if (time > 0) m_glide = glm::mix(m_glide, (*now - *before) / time, 0.5f);
}

void ScrollView::OnEndDrag(PointerEvent& pointer) {
  m_isDragged = false;
  if (pointer.delta == Vec2(0)) m_glide = Vec2(0);  // it was held before it was let go
}

void ScrollView::OnPointerScroll(PointerEvent& pointer) {
  const Vec2 hidden = Hidden();
  const bool isSideways = horizontal && !(vertical && hidden.y > 0);
  MoveBy(isSideways ? Vec2(pointer.scroll.y, 0) * WheelStep : -pointer.scroll * WheelStep);
}

void ScrollView::KeepUp() {
  if (!m_isDragged && glm::length(m_glide) > 1) {
    MoveBy(m_glide * Clock::RealFrameTime());
    m_glide *= std::pow(GlideLeftASecond, Clock::RealFrameTime());
  }
  const Vec2 position = Position();
  m_wanted.reset();
  Place(position);
  ShowOnBar(horizontalBar, m_heardHorizontal, 0, &ScrollView::FollowHorizontal);
  ShowOnBar(verticalBar, m_heardVertical, 1, &ScrollView::FollowVertical);
  if (m_shown == position) return;
  const bool isFirst = std::exchange(m_shown, position).x < 0;
  if (!isFirst) changed.Raise(position);
}

void ScrollView::ShowOnBar(Ref<Scrollbar>& bar, Ref<Scrollbar>& heard, int axis, void (ScrollView::*follow)(float)) {
  if (bar != heard) {
    if (heard) heard->changed -= {this, follow};
    heard = bar;
    if (bar) bar->changed += {this, follow};
  }
  if (!bar) return;
  const float whole = content ? content->Size()[axis] : 0;
  bar->size = whole > 0 ? std::min(View().Size()[axis] / whole, 1.0f) : 1;
  bar->value = Position()[axis];
}

}  // namespace engine
