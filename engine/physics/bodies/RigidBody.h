#pragma once
#include <memory>

#include "engine/physics/Body.h"
#include "engine/physics/bodies/BulletWorld.h"

namespace engine {

// Bullet's counterpart of a Body.
class RigidBody : public Solid {
 public:
  RigidBody(Body& body, BulletWorld& bullet) : m_body(body), m_bullet(bullet) {}
  ~RigidBody() { Dismantle(); }

  bool takesPart = false;  // whether it is simulated in this step
  bool isLimb = false;     // whether it hangs on joints

  Body& Owner() const { return m_body; }
  bool IsSimulated() const { return m_plan.isSimulated; }
  btRigidBody* Object() const { return m_object.get(); }
  const btTransform& ToCentre() const { return m_toCentre; }

  // Whether the body's colliders, mass or `kinematic` have changed since the last Build.
  bool IsOutdated() const { return !m_object || !(m_plan == Plan(*this)); }
  void Build();
  void Dismantle();

  // TakeChanges comes before a simulation, and tells Bullet what code has done to the body. GiveMotion comes after it,
  // and tells the Body how fast it moves now.
  void TakeChanges(float seconds);
  void GiveMotion(float seconds);
  void PlaceObject();
  void RememberPose();
  void ForgetMotion() { m_body.m_motion = {}; }

 private:
  struct Plan {
    Plan() = default;
    explicit Plan(const RigidBody& rigid);
    struct Part {
      std::uint32_t collider;
      glm::ivec3 size;  // in millimetres
      friend bool operator==(const Part&, const Part&) = default;
    };
    std::vector<Part> parts;
    float mass = 0;
    bool isSimulated = false;
    friend bool operator==(const Plan&, const Plan&) = default;
  };
  btCollisionShape& Assemble();
  void Sweep();
  void TakeMotion();
  void FallAlike(float seconds);
  void Tire(float seconds);

  Body& m_body;
  BulletWorld& m_bullet;
  Plan m_plan;
  std::vector<BulletShape> m_shapes;
  std::unique_ptr<btCompoundShape> m_compound;          // only for several shapes
  btTransform m_toCentre = btTransform::getIdentity();  // from the object's pose to the centre of mass
  std::unique_ptr<btRigidBody> m_object;
  std::uint32_t m_poseVersion = 0;
  float m_secondsAwake = 0;
};

btTransform PoseOf(const SceneObject& object);

}  // namespace engine
