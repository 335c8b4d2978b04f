#include "engine/ui/UiRect.h"

#include <cmath>

#include "engine/assets/Record.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiUpkeep.h"
#include "engine/ui/drawing/Flat.h"

namespace engine {
namespace {

const Registered<UiRect> registered;

template <class T> void TakeFirst(T*& kept, Component& component) {
  if (!kept) kept = dynamic_cast<T*>(&component);
}

}  // namespace

Vec2 UiRect::AnchoredPosition() const {
  Notice();
  return m_position;
}

void UiRect::SetAnchors(Vec2 min, Vec2 max) {
  Notice();
  const bool newMin = Take(m_anchorMin, min), newMax = Take(m_anchorMax, max);
  if (newMin || newMax) Place();
}

void UiRect::SetPivot(Vec2 pivot) {
  Notice();
  if (Take(m_pivot, pivot)) Place();
}

void UiRect::SetAnchoredPosition(Vec2 position) {
  Notice();
  if (Take(m_position, position)) Place();
}

void UiRect::SetSizeDelta(Vec2 delta) {
  Notice();
  if (Take(m_sizeDelta, delta)) Place();
}

Vec2 UiRect::OffsetMin() const { return AnchoredPosition() - m_sizeDelta * m_pivot; }
Vec2 UiRect::OffsetMax() const { return AnchoredPosition() + m_sizeDelta * (1.0f - m_pivot); }

void UiRect::SetOffsetMin(Vec2 offset) {
  const Vec2 grows = OffsetMin() - offset;
  Grow(grows, -grows * (1.0f - m_pivot));
}

void UiRect::SetOffsetMax(Vec2 offset) {
  const Vec2 grows = offset - OffsetMax();
  Grow(grows, grows * m_pivot);
}

void UiRect::Grow(Vec2 by, Vec2 moves) {
  const bool newSize = Take(m_sizeDelta, m_sizeDelta + by), newPlace = Take(m_position, m_position + moves);
  if (newSize || newPlace) Place();
}

void UiRect::SetSize(Vec2 size) { SetSizeDelta(size - ParentSize() * (m_anchorMax - m_anchorMin)); }

void UiRect::PlaceFromTopLeft(int axis, float distance, float size) {
  if (!std::isfinite(distance) || !std::isfinite(size)) return;
  const float corner = axis == 0 ? 0 : 1;
  const float position = axis == 0 ? distance + size * m_pivot.x : -distance - size * (1 - m_pivot.y);
  const Vec4 before{m_anchorMin[axis], m_anchorMax[axis], m_position[axis], m_sizeDelta[axis]};
  const Vec4 now{corner, corner, position, size};
  if (before == now) return;
  m_anchorMin[axis] = m_anchorMax[axis] = corner;
  m_position[axis] = position;
  m_sizeDelta[axis] = size;
  Place();
}

Rect UiRect::Area() const {
  Notice();
  return m_area;
}

std::array<Vec3, 4> UiRect::WorldCorners() const {
  const Rect area = Area();
  const Vec2 low = area.min, high = area.min + area.size;
  const SceneObject& object = Object();
  return {object.ToWorld(Vec3(low, 0)), object.ToWorld(Vec3(low.x, high.y, 0)), object.ToWorld(Vec3(high, 0)),
          object.ToWorld(Vec3(high.x, low.y, 0))};
}

bool UiRect::Contains(Vec2 screenPoint) const {
  const std::optional<Vec2> local = ToLocal(screenPoint);
  return local && Area().Contains(*local);
}

std::optional<Vec2> UiRect::ToLocal(Vec2 screenPoint) const {
  Notice();
  return Flat(Object().ToWorld()).Back(screenPoint);
}

void UiRect::Notice() const {
  if (m_noticedAt == SceneObject::PoseVersions()) return;  // nothing has moved at all
  if (m_parentRect) m_parentRect->Notice();
  const Vec2 now = Object().LocalPosition();
  if (!m_isPlaced || now != m_placedAt || Object().Parent() != m_parent) const_cast<UiRect*>(this)->Adopt();
  Object().ToWorld();  // a move only changes PoseVersions() if ToWorld() was read before it
  m_noticedAt = SceneObject::PoseVersions();
}

void UiRect::Adopt() {
  const Vec2 now = Object().LocalPosition();
  const bool isRehung = m_isPlaced && Object().Parent() != m_parent;
  if (isRehung && Object().KeptPose() == Keep::WorldPose) {
    FollowParent();
    m_sizeDelta = m_area.size - ParentSize() * (m_anchorMax - m_anchorMin);
    m_position = now - AnchorPoint();
  } else {
    m_position += now - m_placedAt;
  }
  Place();
}

void UiRect::Reshape() {
  if (Object().Parent() == m_parent) m_position += Vec2(Object().LocalPosition()) - m_placedAt;
  Place();
}

void UiRect::Place() {
  CheckFields();
  FollowParent();
  const Vec2 size = ParentSize() * (m_anchorMax - m_anchorMin) + m_sizeDelta;
  const Rect area{-m_pivot * size, size};
  const bool changes = !m_isPlaced || area.min != m_area.min || area.size != m_area.size;
  m_area = area;
  m_isPlaced = true;
  const Vec3 old = Object().LocalPosition();
  m_placedAt = AnchorPoint() + m_position;
  if (Vec2(old) != m_placedAt) Object().SetLocalPosition(Vec3(m_placedAt, old.z));
  if (!changes) return;
  for (SceneObject* child : Object().Children()) {
    if (UiRect* rect = RectOf(*child)) rect->Adopt();
  }
}

const UiParts& UiRect::Parts() const {
  const std::vector<Component*>& components = Object().Components();
  const std::uint64_t these = std::uint64_t(components.size()) << 32 | components.back()->Id();
  if (these == m_partsOf) return m_parts;
  m_partsOf = these;
  m_parts = {};
  for (Component* component : components) {
    TakeFirst(m_parts.canvas, *component);
    TakeFirst(m_parts.group, *component);
    TakeFirst(m_parts.graphic, *component);
    TakeFirst(m_parts.mask, *component);
    TakeFirst(m_parts.layout, *component);
    TakeFirst(m_parts.size, *component);
    TakeFirst(m_parts.fit, *component);
    if (auto* effect = dynamic_cast<UiEffect*>(component)) m_parts.effects.push_back(effect);
    if (auto* upkeep = dynamic_cast<UiUpkeep*>(component)) m_parts.upkeep.push_back(upkeep);
  }
  return m_parts;
}

void UiRect::FollowParent() {
  m_parent = Object().Parent();
  m_parentRect = m_parent ? RectOf(*m_parent) : nullptr;
}

Vec2 UiRect::ParentSize() const { return m_parentRect ? m_parentRect->m_area.size : Vec2(0); }

Vec2 UiRect::AnchorPoint() const {
  if (!m_parentRect) return Vec2(0);
  const Rect& area = m_parentRect->m_area;
  return area.min + area.size * glm::mix(m_anchorMin, m_anchorMax, m_pivot);
}

bool UiRect::Take(Vec2& field, Vec2 value) {
  if (field == value) return false;
  if (!IsFinite(value)) {
    Log::Error("Not a place or size for " + Object().Path());
    return false;
  }
  field = value;
  return true;
}

// Checks numbers from documents and animation clips, which write the fields without the setters.
void UiRect::CheckFields() {
  for (Vec2* field : {&m_anchorMin, &m_anchorMax, &m_pivot, &m_position, &m_sizeDelta}) {
    if (IsFinite(*field)) continue;
    Log::Error("Not a place or size for " + Object().Path());
    *field = Vec2(0);
  }
}

}  // namespace engine
