#pragma once
#include <vector>

#include "engine/physics/space/Space.h"

namespace engine {

// Two colliders that touch; the one with the lower id first.
struct TouchingPair {
  struct Side {
    Ref<Collider> collider;
    Ref<SceneObject> mover;
    std::uint32_t id;
  };
  TouchingPair(const Space::Place& a, const Space::Place& b);
  Side one, other;

  friend auto operator<=>(const TouchingPair& a, const TouchingPair& b) {
    return std::pair(a.one.id, a.other.id) <=> std::pair(b.one.id, b.other.id);
  }
  friend bool operator==(const TouchingPair& a, const TouchingPair& b) { return (a <=> b) == 0; }
};

// Compares who touches whom with the step before, and tells both sides.
class Touches {
 public:
  void Step(const Space& space, std::vector<TouchingPair> contacts);

 private:
  std::vector<TouchingPair> m_triggers, m_contacts;  // sorted
};

}  // namespace engine
