#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/physics/bodies/BulletWorld.h"

namespace engine {

// All that simulated bodies run into and can't push: the map, people, things that code moves.
class Surroundings {
 public:
  explicit Surroundings(BulletWorld& bullet) : m_bullet(bullet) {}
  ~Surroundings();

  // In each step call Follow for every collider that is there, then RemoveOthers, which forgets all others.
  void Follow(const Space::Place& place);
  void RemoveOthers();

 private:
  struct Obstacle : Solid {
    ColliderForm form;  // keeps its surface alive
    BulletShape is;
    btCollisionObject object;
    std::uint32_t poseVersion = 0;
    std::uint64_t lastStep = 0;
  };
  void Enter(Obstacle& obstacle, BulletShape shape);
  struct Move {
    const Space::Place* mover = nullptr;  // the collider that has moved; none: it is gone
    btVector3 min{0, 0, 0}, max{0, 0, 0};
  };
  void NoteMove(const Obstacle& obstacle);
  void WakeNear(const Move& move);

  BulletWorld& m_bullet;
  std::unordered_map<std::uint32_t, std::unique_ptr<Obstacle>> m_obstacles;  // by the collider's id
  std::vector<Move> m_moves;  // obstacles that have moved in this step; RemoveOthers wakes the bodies near them
  std::uint64_t m_step = 1;
};

}  // namespace engine
