#pragma once
#include <memory>
#include <unordered_map>

#include "engine/physics/bodies/BulletWorld.h"

namespace engine {

// Whatever simulated bodies run into and can't push: the map, people, things that code moves.
class Surroundings {
 public:
  explicit Surroundings(BulletWorld& bullet) : m_bullet(bullet) {}
  ~Surroundings();

  // In each step: all that are there, then the end of those that weren't.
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
  void WakeNear(const Obstacle& obstacle);

  BulletWorld& m_bullet;
  std::unordered_map<std::uint32_t, std::unique_ptr<Obstacle>> m_obstacles;  // by the collider's id
  std::uint64_t m_step = 1;
};

}  // namespace engine
