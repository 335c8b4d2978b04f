#pragma once
#include <memory>
#include <vector>

#include "engine/physics/Body.h"
#include "engine/physics/Touches.h"

class btCollisionObject;
class btCollisionShape;

namespace engine {

// Simulates bodies and joints among all solid colliders.
class BodyWorld {
 public:
  BodyWorld();
  ~BodyWorld();

  void Add(Body& body);
  void Remove(Body& body);
  void Add(Joint& joint);
  void Remove(Joint& joint);

  // Moves the bodies and places their objects; returns what they have run into.
  std::vector<Touch> Step(const Space& space, float seconds);

 private:
  struct Solid;
  struct Obstacle;
  struct Rigid;
  struct Tie;
  class Dispatcher;
  struct Bullet;

  void FollowColliders(const Space& space);
  void FollowObstacle(const Space::Place& place);
  void WakeNear(const btCollisionObject& moving);
  void FollowBody(Rigid& rigid);
  btCollisionShape& Assemble(Rigid& rigid);
  void Build(Rigid& rigid);
  void Dismantle(Rigid& rigid);
  Rigid* Find(const Body* body) const;
  void FollowJoint(Tie& tie);
  void Loosen(Tie& tie);
  void PlaceObjects();
  std::vector<Touch> Contacts() const;

  std::unique_ptr<Bullet> m_bullet;
  std::vector<std::unique_ptr<Rigid>> m_rigids;
  std::vector<std::unique_ptr<Tie>> m_ties;
};

}  // namespace engine
