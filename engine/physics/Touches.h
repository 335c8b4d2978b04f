#pragma once
#include <vector>

#include "engine/physics/Space.h"

namespace engine {

// Two colliders that touch; the one with the lower id first.
struct Touch {
  struct Side {
    Ref<Collider> collider;
    Ref<SceneObject> mover;
    std::uint32_t id;
  };
  Touch(const Space::Place& a, const Space::Place& b);
  Side one, other;

  friend auto operator<=>(const Touch& a, const Touch& b) {
    return std::pair(a.one.id, a.other.id) <=> std::pair(b.one.id, b.other.id);
  }
  friend bool operator==(const Touch& a, const Touch& b) { return (a <=> b) == 0; }
};

// Compares who touches whom with the step before, and tells both sides.
class Touches {
 public:
  void Step(const Space& space, std::vector<Touch> contacts);

 private:
  std::vector<Touch> m_triggers, m_contacts;  // sorted
};

}  // namespace engine
