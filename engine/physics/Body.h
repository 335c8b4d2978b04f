#pragma once
#include "engine/core/Scene.h"

namespace engine {

// Makes its object move by itself: thrown things, ragdolls. It takes the solid colliders of its object, and of the
// objects below that have no Body of their own; meshes can't move. To place the body, place the object. However fast it
// is, a body of one shape never goes through a wall.
class Body : public Component {
 public:
  static constexpr float LeastMass = 1e-3f;  // a lighter body counts as this heavy
  float mass = 1, drag = 0, turnDrag = 0.05f, bounce = 0.3f, friction = 0.6f;
  bool useGravity = true;
  bool collides = true;    // false: it goes through everything, and no trigger feels it
  bool kinematic = false;  // only code moves it, and it forgets its velocity

  Vec3 Velocity() const { return kinematic ? Vec3{0} : m_motion.velocity; }
  void SetVelocity(Vec3 velocity);
  // In newtons. Acts during the next simulation only.
  void AddForce(Vec3 force);
  void AddImpulse(Vec3 impulse);
  void AddTurnImpulse(Vec3 impulse);

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    field(Names<&Body::mass, &Body::drag, &Body::turnDrag, &Body::bounce, &Body::friction, &Body::useGravity,
                &Body::collides, &Body::kinematic>);
  }

 private:
  friend class RigidBody;
  struct Motion {
    Vec3 velocity{0}, turn{0};      // turn: radians a second, about the centre of mass
    Vec3 force{0}, turnImpulse{0};  // act in the next simulation
    bool isNew = true;              // whether code has changed the motion since the last simulation
    float sinceMiddle = 0;          // age of `velocity` in seconds: half a step after a simulation, 0 after SetVelocity
  };
  bool Takes(Vec3 vector, const char* method);
  Motion m_motion;
};

// Ties the Body of its object to another one, with which it then doesn't collide. The angles below count from the pose
// that the two have when the joint is created.
class Joint : public Component {
 public:
  Ref<Body> to;
  Vec3 anchor{0}, axis{0, 1, 0};                 // in this object's space; the axis goes along the limb
  float twist = 20, swing = 40, sideSwing = 40;  // degrees either way, about the axis and across it

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    field(Names<&Joint::to, &Joint::anchor, &Joint::axis, &Joint::twist, &Joint::swing, &Joint::sideSwing>);
  }

 private:
  friend class BodyWorld;
  // This object's resting pose relative to the other Body's object, in metres.
  Vec3 m_restPosition{0};
  Quat m_restRotation{1, 0, 0, 0};
};

}  // namespace engine
