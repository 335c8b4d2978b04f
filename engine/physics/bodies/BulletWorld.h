#pragma once
#include <vector>

#include "engine/physics/bodies/BulletShapes.h"
#include "engine/physics/bodies/LineContacts.h"
#include "engine/physics/bodies/RowSolver.h"
#include "engine/physics/space/Space.h"

// Brings Bullet's headers along, so only sources that need them include this file.
namespace engine {

// What a Bullet object stands for: one collider of the surroundings, or all of a body.
struct Solid {
  std::vector<const Space::Place*> parts;  // valid within a step

  const Space::Place* Part(int index) const {
    return parts.empty() ? nullptr : parts[index > 0 && index < std::ssize(parts) ? index : 0];
  }
  static const Solid& Of(const btCollisionObject& object) {
    return *static_cast<const Solid*>(object.getUserPointer());
  }
};

// Asks in each step who may meet: layers and bodies may change that at any time.
class BulletDispatcher : public btCollisionDispatcher {
 public:
  using btCollisionDispatcher::btCollisionDispatcher;
  bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override {
    return btCollisionDispatcher::needsCollision(a, b) && MayMeet(*a, *b);
  }
  bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override {
    return btCollisionDispatcher::needsResponse(a, b) && MayMeet(*a, *b);
  }

 private:
  static bool MayMeet(const btCollisionObject& a, const btCollisionObject& b) {
    const Space::Place *one = Solid::Of(a).Part(0), *other = Solid::Of(b).Part(0);
    return one && other && Space::CanMeet(*one, *other);
  }
};

struct BulletWorld {
  ContactFinders configuration;
  BulletDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  RowSolver solver;
  btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
};

}  // namespace engine
