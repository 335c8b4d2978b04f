#pragma once
#include "engine/core/Scene.h"

namespace engine {

// Simulated things: thrown objects, ragdolls
class Body : public Component {  // takes the solid colliders of its object and of the objects below without own Body
 public:
  float mass = 1, drag = 0, turnDrag = 0.05f, bounce = 0.3f, friction = 0.6f;
  bool useGravity = true, collides = true;
  bool kinematic = false;  // true: code moves it, nothing else does; its velocity is lost
  Vec3 Velocity() const;
  void SetVelocity(Vec3);
  void AddForce(Vec3);  // newtons, during the next simulation only
  void AddImpulse(Vec3);
  void AddTurnImpulse(Vec3);
};
struct Joint : Component {  // ties the Body beside it to another one; the two don't collide
  Ref<Body> to;
  Vec3 anchor{0}, axis{0, 1, 0};                 // in own space; axis: along the limb
  float twist = 20, swing = 40, sideSwing = 40;  // degrees either way, about the axis and across it
};

}  // namespace engine
