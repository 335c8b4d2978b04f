#include "engine/physics/space/Space.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Engine.h"
#include "engine/physics/Body.h"

namespace engine {
namespace {

constexpr std::size_t MostNewcomers = 32;  // the tree is built again once more new colliders than this are outside it
constexpr float MostWaste = 1.5f;          // the tree is built again once moved boxes make rays this many times slower
constexpr float LeastSize = 1e-4f;         // a box that is thinner counts as this thick

Global<Space> space;

Shape ShapeOf(const ColliderForm& form, const SceneObject& object) {
  if (form.surface) {
    const Vec3 size = glm::max(glm::abs(form.size), LeastSize);
    return {*form.surface, object.ToWorld() * glm::scale(glm::translate(Mat4(1), form.center), size)};
  }
  const Vec3 scale = object.Scale(), center = object.ToWorld(form.center);
  const float across = std::max(scale.x, scale.z);
  const float radius = std::abs(form.size.x) * (form.size.y == 0 ? std::max(across, scale.y) : across);
  const Vec3 up = form.isUpright ? Vec3(0, 1, 0) : object.Up();
  const Vec3 half = up * std::max(0.0f, std::abs(form.size.y) * scale.y / 2 - radius);
  return {Segment{center - half, center + half}, radius};
}

}  // namespace

Space& Space::Current() { return *space; }

const Space& Space::Now() {
  space->Refresh();
  return *space;
}

void Space::Add(Collider& collider) {
  collider.m_place = int(m_places.size());
  m_places.push_back({.collider = &collider});
  m_boxes.push_back(NoBounds);
  m_isStale = true;
}

void Space::Remove(Collider& collider) {
  m_places[std::exchange(collider.m_place, -1)] = {};
  ++m_countGone;
}

void Space::AddMover(const SceneObject& object, Body* body) {
  m_movers.emplace(&object, body);
  m_haveMoversChanged = true;
}

void Space::RemoveMover(const SceneObject& object, Body* body) {
  const auto [first, last] = m_movers.equal_range(&object);
  m_movers.erase(std::find(first, last, std::pair<const SceneObject* const, Body*>(&object, body)));
  m_haveMoversChanged = true;
}

void Space::FindMover(Place& place) const {
  place.mover = nullptr;
  place.body = nullptr;
  for (SceneObject* at = &place.collider->Object(); at && !place.mover; at = at->Parent().Get()) {
    const auto [first, last] = m_movers.equal_range(at);
    for (auto mover = first; mover != last; ++mover) {
      place.mover = at;
      if (mover->second) place.body = mover->second;
    }
  }
}

bool Space::CanMeet(const Place& one, const Place& other) {
  const auto collides = [](const Place& place) { return !place.body || place.body->collides; };
  return one.mover != other.mover && collides(one) && collides(other) &&
         Physics::DoLayersMeet(one.collider->Object().layer, other.collider->Object().layer);
}

void Space::Refresh() {
  const bool isNewFrame = m_frame != Clock::Frame();
  if (!isNewFrame && !m_isStale && !m_haveMoversChanged && m_poseVersions == SceneObject::PoseVersions()) return;
  m_moved.clear();
  for (std::uint32_t i = 0; i < m_places.size(); ++i) {
    const Place& place = m_places[i];
    if (!place.collider || !(isNewFrame || m_haveMoversChanged || place.HasMoved())) continue;
    if (Follow(i) && i < m_countInTree) m_moved.push_back(i);
  }
  m_frame = Clock::Frame();
  m_poseVersions = SceneObject::PoseVersions();
  m_isStale = m_haveMoversChanged = false;
  RefitTree();
  const bool hasGrown = m_places.size() - m_countInTree > MostNewcomers;
  const bool hasShrunk = m_countGone > MostNewcomers + m_places.size() / 4;
  if (hasGrown || hasShrunk || m_tree.Cost() > m_costWhenBuilt * MostWaste) Rebuild();
}

void Space::RefitTree() {
  const auto boxes = std::span<const Bounds>(m_boxes).first(m_countInTree);
  if (m_moved.size() > m_countInTree / 4) return m_tree.Refit(boxes);
  for (std::uint32_t moved : m_moved) m_tree.Refit(boxes, moved);
}

// Brings the place up to date with its collider. True: its box has changed.
bool Space::Follow(std::size_t index) {
  Place& place = m_places[index];
  const SceneObject& object = place.collider->Object();
  const bool hasMoved = place.HasMoved();
  if (hasMoved || m_haveMoversChanged) FindMover(place);
  ColliderForm form = place.collider->Form();
  if (!hasMoved && form == place.form) return false;
  place.form = std::move(form);
  place.isNew = false;
  place.poseVersion = object.PoseVersion();
  place.shape = ShapeOf(place.form, object);
  const Bounds& box = place.shape.WorldBounds();
  if (!IsFinite(box.min) || !IsFinite(box.max)) place.shape = {};
  m_boxes[index] = place.shape.WorldBounds();
  return true;
}

void Space::Rebuild() {
  std::vector<Place> old;
  std::vector<Bounds> boxes;
  for (Place& place : m_places) {
    if (!place.collider) continue;
    boxes.push_back(place.shape.WorldBounds());
    old.push_back(std::move(place));
  }
  m_places.clear();
  m_boxes.clear();
  for (std::uint32_t index : m_tree.Build(boxes, 1)) {
    old[index].collider->m_place = int(m_places.size());
    m_places.push_back(std::move(old[index]));
    m_boxes.push_back(boxes[index]);
  }
  m_countInTree = m_places.size();
  m_countGone = 0;
  m_costWhenBuilt = m_tree.Cost();
}

Space::Hit Space::Cast(const RayLine& ray, float reach, const Filter& filter) const {
  Hit nearest{.where = {reach}};
  const auto visit = [&](std::size_t index, float) {
    const Place& place = m_places[index];
    if (place.collider && filter.Takes(*place.collider) && place.shape.Cast(ray, nearest.where)) nearest.place = &place;
    return nearest.where.distance;
  };
  for (std::size_t i = m_countInTree; i < m_places.size(); ++i) visit(i, 0);
  m_tree.AlongRay(ray, nearest.where.distance, visit);
  return nearest;
}

std::vector<Space::Hit> Space::CastAll(const RayLine& ray, float reach, const Filter& filter) const {
  std::vector<Hit> all;
  const auto visit = [&](std::size_t index, float) {
    const Place& place = m_places[index];
    Hit hit{&place, {reach}};
    if (place.collider && filter.Takes(*place.collider) && place.shape.Cast(ray, hit.where)) all.push_back(hit);
    return reach;
  };
  for (std::size_t i = m_countInTree; i < m_places.size(); ++i) visit(i, 0);
  m_tree.AlongRay(ray, reach, visit);
  std::ranges::stable_sort(all, {}, [](const Hit& hit) { return hit.where.distance; });
  return all;
}

}  // namespace engine
