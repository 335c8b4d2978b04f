#pragma once
#include <memory>
#include <vector>

#include "engine/physics/space/Space.h"

namespace engine {

class BodyWorld;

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

// The physics step: bodies move, then both sides of each touch are told that it began, lasts or has ended.
class Simulation {
 public:
  static Simulation& Current();
  Simulation();
  ~Simulation();

  BodyWorld& Bodies();  // made when first asked for

 private:
  void Step();

  std::unique_ptr<BodyWorld> m_bodies;
  std::vector<TouchingPair> m_triggers, m_contacts;  // of the last step, sorted
};

}  // namespace engine
