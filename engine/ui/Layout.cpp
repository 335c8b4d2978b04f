#include "engine/ui/Layout.h"

#include <algorithm>
#include <limits>

#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"

namespace engine {
namespace {

const Registered<Row> registeredRow;
const Registered<Column> registeredColumn;
const Registered<Grid> registeredGrid;
const Registered<LayoutSize> registeredSize;
const Registered<FitContent> registeredFit;

bool Fits(const UiParts& parts, int axis) {
  return parts.fit && parts.fit->IsEnabled() && (axis == 0 ? parts.fit->width : parts.fit->height);
}

// The size that the element's own group or its text needs.
Wish ContentOf(const UiRect& rect, int axis) {
  const UiParts& parts = rect.Parts();
  if (parts.layout && parts.layout->IsEnabled()) return parts.layout->Needs(axis);
  if (!parts.graphic || !parts.graphic->IsEnabled()) return {};
  const float width = axis == 0 ? std::numeric_limits<float>::infinity() : rect.Size().x;
  const float needed = parts.graphic->Preferred(width)[axis];
  return needed < 0 ? Wish{} : Wish{.preferred = needed, .asks = true};
}

Wish WishOf(const UiRect& rect, int axis) {
  Wish wish = ContentOf(rect, axis);
  const LayoutSize* size = rect.Parts().size;
  if (!size || !size->IsEnabled()) return wish;
  if (size->maximum[axis] >= 0) wish.preferred = std::min(wish.preferred, size->maximum[axis]);
  const float minimum = size->minimum[axis], preferred = size->preferred[axis], flexible = size->flexible[axis];
  if (minimum < 0 && preferred < 0 && flexible < 0) return wish;
  if (minimum >= 0) wish.minimum = minimum;
  if (preferred >= 0) wish.preferred = preferred;
  if (flexible >= 0) wish.flexible = flexible;
  wish.preferred = std::max(wish.preferred, wish.minimum);
  wish.asks = wish.isOwn = true;
  return wish;
}

void Place(UiRect& rect, int axis) {
  const UiParts& parts = rect.Parts();
  if (Fits(parts, axis)) {
    Vec2 size = rect.Size();
    size[axis] = WishOf(rect, axis).preferred;
    rect.SetSize(size);
  }
  if (parts.layout && parts.layout->IsEnabled()) parts.layout->Arrange(axis);
}

}  // namespace

std::vector<Ref<UiRect>> FindPlacing(SceneObject& top) {
  std::vector<Ref<UiRect>> placing;
  const auto add = [&](auto& self, SceneObject& object) -> void {
    UiRect* rect = RectOf(object);
    if (rect && (rect->Parts().layout || rect->Parts().fit)) placing.push_back(rect);
    for (SceneObject* child : object.Children()) {
      if (child->IsSetActive()) self(self, *child);
    }
  };
  add(add, top);
  return placing;
}

void Place(const std::vector<Ref<UiRect>>& placing) {
  for (int axis : {0, 1}) {
    for (const Ref<UiRect>& rect : placing) {
      if (rect) Place(*rect, axis);
    }
  }
}

void LayoutNow(UiRect& top) { Place(FindPlacing(top.Object())); }

float LayoutGroup::PaddingOf(int axis) const {
  return float(axis == 0 ? padding.left + padding.right : padding.top + padding.bottom);
}

std::vector<UiRect*> LayoutGroup::Members() const {
  std::vector<UiRect*> members;
  for (SceneObject* child : Object().Children()) {
    UiRect* rect = child->IsSetActive() && !child->IsEnding() ? RectOf(*child) : nullptr;
    if (rect && !(rect->Parts().size && rect->Parts().size->ignored)) members.push_back(rect);
  }
  return members;
}

// The member's wish if the group may resize it, else the size that it has.
Wish LineGroup::WishOf(const UiRect& member, int axis) const {
  Wish wish = engine::WishOf(member, axis);
  const float size = Fits(member.Parts(), axis) ? wish.preferred : member.Size()[axis];
  if (!Controls(axis) && !wish.isOwn) {
    return {.minimum = size, .preferred = size, .flexible = Expands(axis) ? 1.0f : 0.0f};
  }
  if (Expands(axis)) wish.flexible = std::max(wish.flexible, 1.0f);
  if (!wish.asks && !Expands(axis)) wish.minimum = wish.preferred = size;
  wish.isOwn = true;
  return wish;
}

Wish LineGroup::Needs(int axis) const {
  Wish all{.asks = true};
  const std::vector<UiRect*> members = Members();
  for (const UiRect* member : members) {
    const Wish wish = WishOf(*member, axis);
    all.minimum = axis == m_axis ? all.minimum + wish.minimum : std::max(all.minimum, wish.minimum);
    all.preferred = axis == m_axis ? all.preferred + wish.preferred : std::max(all.preferred, wish.preferred);
  }
  float around = PaddingOf(axis);
  if (axis == m_axis && !members.empty()) around += spacing * float(members.size() - 1);
  all.minimum += around;
  all.preferred += around;
  return all;
}

void LineGroup::Arrange(int axis) {
  const std::vector<UiRect*> members = Members();
  const float room = RectOf(Object())->Size()[axis] - PaddingOf(axis);
  axis == m_axis ? ArrangeAlong(members, room) : ArrangeAcross(members, room);
}

void LineGroup::ArrangeAlong(const std::vector<UiRect*>& members, float room) {
  if (members.empty()) return;
  std::vector<Wish> wishes;
  Wish sum;
  for (const UiRect* member : members) {
    const Wish& wish = wishes.emplace_back(WishOf(*member, m_axis));
    sum.minimum += wish.minimum;
    sum.preferred += wish.preferred;
    sum.flexible += wish.flexible;
  }
  const float left = room - spacing * float(members.size() - 1) - sum.preferred;
  const float canShrink = sum.preferred - sum.minimum;
  const float shrink = left < 0 && canShrink > 0 ? std::min(-left / canShrink, 1.0f) : 0;
  const float share = left > 0 && sum.flexible > 0 ? left / sum.flexible : 0;
  const float part = PartOf(childAlignment)[m_axis];
  float at = PaddingBefore(m_axis) + (share > 0 ? 0 : std::max(left, 0.0f) * part);
  for (std::size_t i = 0; i < members.size(); ++i) {
    const Wish& wish = wishes[i];
    const float slot = wish.preferred - shrink * (wish.preferred - wish.minimum) + share * wish.flexible;
    const float size = wish.isOwn ? slot : wish.preferred;
    members[i]->PlaceFromTopLeft(m_axis, at + (slot - size) * part, size);
    at += slot + spacing;
  }
}

void LineGroup::ArrangeAcross(const std::vector<UiRect*>& members, float room) {
  const int axis = 1 - m_axis;
  for (UiRect* member : members) {
    const Wish wish = WishOf(*member, axis);
    float size = wish.preferred;
    if (wish.isOwn) size = wish.flexible > 0 ? room : std::max(std::min(size, room), wish.minimum);
    member->PlaceFromTopLeft(axis, PaddingBefore(axis) + (room - size) * PartOf(childAlignment)[axis], size);
  }
}

int Grid::Columns(int count) const {
  const int fixed = std::max(constraintCount, 1);
  if (constraint == Constraint::FixedColumns) return fixed;
  if (constraint == Constraint::FixedRows) return std::max((count + fixed - 1) / fixed, 1);
  const float room = RectOf(Object())->Size().x - PaddingOf(0);
  return std::max(int((room + spacing.x + 0.01f) / std::max(cellSize.x + spacing.x, 1.0f)), 1);
}

Wish Grid::Needs(int axis) const {
  const int count = int(Members().size());
  const int columns = std::min(Columns(count), std::max(count, 1));
  const int cells = axis == 0 ? columns : (count + columns - 1) / columns;
  const float size = PaddingOf(axis) + float(cells) * (cellSize[axis] + spacing[axis]) - (cells ? spacing[axis] : 0);
  return {.minimum = size, .preferred = size, .asks = true};
}

void Grid::Arrange(int axis) {
  const std::vector<UiRect*> members = Members();
  const int columns = Columns(int(members.size()));
  const float left = RectOf(Object())->Size()[axis] - Needs(axis).preferred;
  const float start = PaddingBefore(axis) + left * PartOf(childAlignment)[axis];
  for (std::size_t i = 0; i < members.size(); ++i) {
    const int cell = axis == 0 ? int(i) % columns : int(i) / columns;
    members[i]->PlaceFromTopLeft(axis, start + float(cell) * (cellSize[axis] + spacing[axis]), cellSize[axis]);
  }
}

}  // namespace engine
