#include "engine/physics/bodies/RigidBody.h"

namespace engine {
namespace {

constexpr float RollingFriction = 0.01f;
constexpr float LimbSleepSpeed = 1;       // metres a second
constexpr float LimbSleepTurnSpeed = 10;  // radians a second

}  // namespace

btTransform PoseOf(const SceneObject& object) {
  return btTransform(ToBullet(object.Rotation()), ToBullet(object.Position()));
}

RigidBody::Plan::Plan(const RigidBody& rigid)
    : mass(std::max(Body::LeastMass, rigid.m_body.mass)), isSimulated(!rigid.m_body.kinematic) {
  for (const Space::Place* part : rigid.parts)
    parts.push_back({part->collider->Id(), glm::ivec3(glm::round(part->shape.Size() * 1000.0f))});
}

// A single shape is used without a compound: Bullet can't sweep compounds, and thrown things mustn't go through walls.
btCollisionShape& RigidBody::Assemble() {
  const btTransform pose = PoseOf(m_body.Object());
  m_shapes.clear();
  for (const Space::Place* part : parts) m_shapes.push_back(ToBullet(part->shape));
  if (m_shapes.empty()) m_shapes.push_back({std::make_unique<btSphereShape>(0.1f), pose});
  if (m_shapes.size() == 1) {
    m_toCentre = pose.inverse() * m_shapes[0].pose;
    return *m_shapes[0].shape;
  }
  btVector3 centre(0, 0, 0);
  float volume = 0;
  for (const Space::Place* part : parts) {
    const Bounds& bounds = part->shape.WorldBounds();
    const Vec3 size = bounds.max - bounds.min;
    const float partVolume = size.x * size.y * size.z;
    centre += ToBullet((bounds.min + size * 0.5f) * partVolume);
    volume += partVolume;
  }
  m_toCentre = btTransform(btQuaternion::getIdentity(), pose.inverse() * (centre / volume));
  m_compound = std::make_unique<btCompoundShape>();
  for (const BulletShape& shape : m_shapes)
    m_compound->addChildShape((pose * m_toCentre).inverse() * shape.pose, shape.shape.get());
  return *m_compound;
}

void RigidBody::Build() {
  m_plan = Plan(*this);
  btCollisionShape& shape = Assemble();
  btVector3 inertia(0, 0, 0);
  if (m_plan.isSimulated) shape.calculateLocalInertia(m_plan.mass, inertia);
  m_object = std::make_unique<btRigidBody>(m_plan.isSimulated ? m_plan.mass : 0, nullptr, &shape, inertia);
  // Placed before it enters the world: otherwise Bullet would find all new bodies at the origin, and pair them up.
  m_object->setWorldTransform(PoseOf(m_body.Object()) * m_toCentre);
  m_object->setUserPointer(static_cast<Solid*>(this));
  m_object->setFlags(BT_DISABLE_WORLD_GRAVITY);
  m_object->setRollingFriction(RollingFriction);
  m_object->setSpinningFriction(RollingFriction);
  m_poseVersion = m_body.Object().PoseVersion() - 1;
  m_secondsAwake = 0;
  if (m_plan.isSimulated) {
    if (!parts.empty()) Sweep();
    m_bullet.world.addRigidBody(m_object.get());
  } else {  // only joints need this body: its colliders belong to the surroundings
    m_object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    m_bullet.world.addRigidBody(m_object.get(), 0, 0);
  }
}

// Sets the ball that Bullet sweeps along the way of a body that moves far in a step, so that it can't go through walls.
void RigidBody::Sweep() {
  float thinnest = std::numeric_limits<float>::infinity();
  for (const Space::Place* part : parts) {
    const Vec3 size = part->shape.Size();
    thinnest = std::min(thinnest, part->shape.IsRound() ? size.x : std::min({size.x, size.y, size.z}) / 2);
  }
  m_object->setCcdSweptSphereRadius(0.75f * thinnest);
  m_object->setCcdMotionThreshold((isLimb ? 1.5f : 0.5f) * thinnest);
}

void RigidBody::Dismantle() {
  if (m_object) m_bullet.world.removeRigidBody(m_object.get());
  m_object.reset();
}

void RigidBody::TakeChanges(float seconds) {
  if (m_poseVersion != m_body.Object().PoseVersion()) {
    m_object->setWorldTransform(PoseOf(m_body.Object()) * m_toCentre);
    m_object->setInterpolationWorldTransform(m_object->getWorldTransform());
    m_object->activate();
  }
  if (!IsSimulated()) return ForgetMotion();
  m_object->setDamping(m_body.drag, m_body.turnDrag);
  m_object->setFriction(m_body.friction);
  m_object->setRestitution(m_body.bounce);
  const btVector3 gravity = m_body.useGravity ? ToBullet(Physics::Gravity()) : btVector3(0, 0, 0);
  if (gravity != m_object->getGravity()) m_object->activate();
  m_object->setGravity(gravity);
  if (m_body.m_motion.isNew) TakeMotion();
  if (m_object->isActive()) FallAlike(seconds);
}

void RigidBody::TakeMotion() {
  const Body::Motion& motion = m_body.m_motion;
  m_object->activate();
  m_object->setLinearVelocity(ToBullet(motion.velocity));
  m_object->setAngularVelocity(ToBullet(motion.turn));
  m_object->applyCentralForce(ToBullet(motion.force));
  m_object->applyTorqueImpulse(ToBullet(motion.turnImpulse));
}

// In each step Bullet first adds gravity to a body's speed, then moves the body by the new speed. So it would depend on
// the frame rate how far things fly. It doesn't if they move by their speed in the middle of the step, which this sets.
void RigidBody::FallAlike(float seconds) {
  const float missing = m_body.m_motion.sinceMiddle - seconds / 2;
  m_object->setLinearVelocity(m_object->getLinearVelocity() + m_object->getGravity() * missing);
}

void RigidBody::GiveMotion(float seconds) {
  if (isLimb) Tire(seconds);
  m_body.m_motion = {.velocity = FromBullet(m_object->getLinearVelocity()),
                     .turn = FromBullet(m_object->getAngularVelocity()),
                     .isNew = false,
                     .sinceMiddle = seconds / 2};
}

// Bullet lets a body sleep once it has lain still for two seconds. A limb may after one: nobody sees its last tremble.
// A limb that is wedged in would tremble for ever, so after three seconds awake, limbs fall asleep ever more easily.
void RigidBody::Tire(float seconds) {
  m_secondsAwake = m_object->isActive() ? m_secondsAwake + seconds : 0;
  const float tired = std::max(1.0f, m_secondsAwake - 2);
  m_object->setSleepingThresholds(LimbSleepSpeed * tired, LimbSleepTurnSpeed * tired);
  if (m_object->getDeactivationTime() > 0) m_object->setDeactivationTime(m_object->getDeactivationTime() + seconds);
}

void RigidBody::PlaceObject() {
  const btTransform pose = m_object->getWorldTransform() * m_toCentre.inverse();
  m_body.Object().SetPosition(FromBullet(pose.getOrigin()));
  m_body.Object().SetRotation(FromBullet(pose.getRotation()));
}

void RigidBody::RememberPose() {
  m_body.Object().ToWorld();  // the pose's next change raises its version only if it was read before
  m_poseVersion = m_body.Object().PoseVersion();
}

}  // namespace engine
