#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/physics/Body.h"
#include "engine/physics/Simulation.h"

namespace engine {

class RigidBody;
class Surroundings;
struct BulletWorld;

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
  std::vector<TouchingPair> Step(const Space& space, float seconds);

 private:
  struct Tie;

  void FollowColliders(const Space& space);
  void FindWhoTakesPart();
  RigidBody* Find(const Body* body) const;
  void Fasten(Tie& tie);
  void Loosen(Tie& tie);
  void LoosenAll(const RigidBody& rigid);
  void PlaceObjects(float seconds);
  std::vector<TouchingPair> Contacts() const;

  std::unique_ptr<BulletWorld> m_bullet;
  std::unique_ptr<Surroundings> m_surroundings;
  bool m_knowsMap = false;
  std::vector<std::unique_ptr<RigidBody>> m_rigids;
  std::unordered_map<const Body*, RigidBody*> m_byBody;
  std::vector<std::unique_ptr<Tie>> m_ties;
};

}  // namespace engine
