#pragma once
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/space/Shape.h"

namespace engine {

class Body;

// All active colliders, as they stand now. Any number of threads may read while nothing changes.
class Space {
 public:
  struct Place {
    Collider* collider = nullptr;  // none: it has left
    // The nearest object with a Body or CharacterController, from the collider's own upwards; none: part of the map.
    SceneObject* mover = nullptr;
    Body* body = nullptr;  // the mover's, if it has one
    Shape shape;
    ColliderForm form;
    std::uint32_t poseVersion = 0;
    bool isNew = true;
    bool HasMoved() const { return isNew || poseVersion != collider->Object().PoseVersion(); }
  };
  struct Hit {
    const Place* place = nullptr;
    Shape::Hit where{Physics::Endless};
  };
  struct Filter {
    LayerMask layers;
    Triggers triggers;
    bool Takes(const Collider& collider) const {
      return layers.Has(collider.Object().layer) && (!collider.trigger || triggers == Triggers::Report);
    }
  };

  static Space& Current();
  // Current(), brought up to date with everything that has moved.
  static const Space& Now();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  // Call these when a Body or a CharacterController of the object has come or gone.
  void AddMover(const SceneObject& object, Body* body = nullptr);
  void RemoveMover(const SceneObject& object, Body* body = nullptr);

  Hit Cast(const RayLine& ray, float reach, const Filter& filter) const;
  std::vector<Hit> CastAll(const RayLine& ray, float reach, const Filter& filter) const;
  // Calls visit(place) for each place whose box touches the region.
  template <class Visit> void ForEachNear(const Bounds& region, Visit&& visit) const;
  const Place& Of(const Collider& collider) const { return m_places[collider.m_place]; }
  const std::vector<Place>& Places() const { return m_places; }

  // Whether the two can touch. Their layers have to meet, and neither may belong to a Body that goes through
  // everything. Colliders that one object moves never touch each other, nor do those of the map.
  static bool CanMeet(const Place& one, const Place& other);

 private:
  void Refresh();
  bool Follow(std::size_t index);
  void RefitTree();
  void Rebuild();
  void FindMover(Place& place) const;

  std::vector<Place> m_places;  // in the tree's order; newcomers behind
  std::vector<Bounds> m_boxes;  // of m_places
  std::vector<std::uint32_t> m_moved;
  BoxTree m_tree;
  std::size_t m_countInTree = 0, m_countGone = 0;
  float m_costWhenBuilt = 0;
  std::uint64_t m_frame = 0, m_poseVersions = 0;
  std::unordered_multimap<const SceneObject*, Body*> m_movers;
  bool m_isStale = false, m_haveMoversChanged = false;
};

template <class Visit> void Space::ForEachNear(const Bounds& region, Visit&& visit) const {
  const auto take = [&](std::size_t index) {
    if (m_places[index].collider && Overlaps(m_boxes[index], region)) visit(m_places[index]);
    return true;
  };
  m_tree.Touching(region, take);
  for (std::size_t i = m_countInTree; i < m_places.size(); ++i) take(i);
}

}  // namespace engine
