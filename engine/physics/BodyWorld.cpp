/*
 * Mirrors solid colliders, bodies and joints into a Bullet world, steps it once and writes the
 * result back to the scene. Round and box colliders of simulated bodies become parts of rigid
 * bodies; those that belong to no simulated body become obstacles. In each step colliders come
 * first, then bodies, then joints, since each stage needs what the one before has built. Bullet's
 * objects are kept between steps and rebuilt when what they were made from changes. Version
 * numbers of poses tell movements made by other code from those that the simulation made itself.
 */
#include "engine/physics/BodyWorld.h"

#include <unordered_map>

#include "engine/physics/BulletShapes.h"

namespace engine {
namespace {

// Must equal Body::LeastMass: AddImpulse divides by that one, and Bullet has to move a body of the
// same mass.
constexpr float LeastMass = 1e-3f;
constexpr float ContactDistance = 0.01f;
constexpr float RollingFriction = 0.01f;

// Tried with 100 ragdolls thrown about: all lie still within 5 seconds, and no joint gapes by a centimetre.
constexpr float JointFriction = 2;       // newton metres
constexpr float LimitHardness = 0.05f;   // share of a bend too far that is taken back in each step
constexpr float LimbSleepSpeed = 1;      // metres a second
constexpr float LimbSleepTurnSpeed = 6;  // radians a second

btTransform PoseOf(const SceneObject& object) {
  return btTransform(ToBullet(object.Rotation()), ToBullet(object.Position()));
}

int DepthOf(const SceneObject& object) {
  int depth = 0;
  for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent()) ++depth;
  return depth;
}

bool IsAlike(Vec3 a, Vec3 b) { return glm::all(glm::lessThan(glm::abs(a - b), Vec3(1e-4f))); }

}  // namespace

// What an object of Bullet's stands for: one collider of the surroundings, or those of a body.
struct BodyWorld::Solid {
  std::vector<const Space::Place*> parts;  // valid within a step
  // Bullet names the child of a compound, in the order of `parts`. A bare shape comes with -1 and
  // a mesh with the number of a triangle: with one part, index 57 gives part 0. Without parts the
  // answer is null.
  const Space::Place* Part(int index) const {
    return parts.empty() ? nullptr : parts[index > 0 && index < std::ssize(parts) ? index : 0];
  }
  // Whoever sets the user pointer must cast to Solid* first, because void* forgets the derived
  // type and its offset.
  static const Solid& Of(const btCollisionObject& object) {
    return *static_cast<const Solid*>(object.getUserPointer());
  }
};

struct BodyWorld::Obstacle : Solid {
  ColliderForm form;  // keeps its surface
  BulletShape is;
  btCollisionObject object;
  std::uint32_t poseVersion = 0;
  std::uint64_t lastStep = 0;
};

struct BodyWorld::Rigid : Solid {
  explicit Rigid(Body& body) : body(body) {}
  Body& body;
  std::vector<BulletShape> shapes;  // of `parts`
  std::vector<std::uint32_t> builtFrom;
  std::unique_ptr<btCompoundShape> compound;          // of several shapes
  btTransform toCentre = btTransform::getIdentity();  // of mass, from the object's pose
  std::unique_ptr<btRigidBody> object;                // none: to be built
  float mass = 0;
  std::uint32_t poseVersion = 0;
  bool isSimulated = false;
};

struct BodyWorld::Tie {
  Joint& joint;
  // Valid as long as `constraint` is; Dismantle loosens a tie before either body goes.
  btRigidBody *own = nullptr, *other = nullptr;
  std::unique_ptr<btGeneric6DofSpring2Constraint> constraint;
};

// Asks the rules in each step: layers and bodies may change them at any time.
class BodyWorld::Dispatcher : public btCollisionDispatcher {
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
    // The first part answers for the whole solid, and a body without colliders meets nothing.
    const Space::Place *one = Solid::Of(a).Part(0), *other = Solid::Of(b).Part(0);
    return one && other && Space::CanMeet(*one, *other);
  }
};

struct BodyWorld::Bullet {
  btDefaultCollisionConfiguration configuration;
  Dispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
  std::unordered_map<std::uint32_t, std::unique_ptr<Obstacle>> obstacles;  // by collider
  std::uint64_t step = 0;
};

BodyWorld::BodyWorld() : m_bullet(std::make_unique<Bullet>()) {
  m_bullet->world.getSolverInfo().m_numIterations = 30;
  m_bullet->world.getSolverInfo().m_erp = 0.4f;
}

BodyWorld::~BodyWorld() {
  // The obstacles are destroyed before the world, which would then touch dead objects while it
  // clears up. Bodies and joints must have been removed by then.
  for (auto& [id, obstacle] : m_bullet->obstacles) m_bullet->world.removeCollisionObject(&obstacle->object);
}

void BodyWorld::Add(Body& body) { m_rigids.push_back(std::make_unique<Rigid>(body)); }

void BodyWorld::Remove(Body& body) {
  const auto gone = std::ranges::find_if(m_rigids, [&](const auto& rigid) { return &rigid->body == &body; });
  if (gone == m_rigids.end()) return;
  Dismantle(**gone);
  m_rigids.erase(gone);
}

void BodyWorld::Add(Joint& joint) { m_ties.push_back(std::make_unique<Tie>(Tie{joint})); }

void BodyWorld::Remove(Joint& joint) {
  const auto gone = std::ranges::find_if(m_ties, [&](const auto& tie) { return &tie->joint == &joint; });
  if (gone == m_ties.end()) return;
  Loosen(**gone);
  m_ties.erase(gone);
}

std::vector<Touch> BodyWorld::Step(const Space& space, float seconds) {
  // With nothing to simulate, and that includes no bodies at all, Bullet is left alone; obstacles
  // may grow stale, since the next real step compares them all again. Velocities and forces are
  // dropped here because FollowBody doesn't run.
  if (std::ranges::all_of(m_rigids, [](const auto& rigid) { return rigid->body.kinematic; })) {
    for (auto& rigid : m_rigids) rigid->body.m_motion = {};
    return {};
  }
  ++m_bullet->step;
  FollowColliders(space);
  for (auto& rigid : m_rigids) FollowBody(*rigid);
  // A tie that FollowBody has loosened by a rebuild is made anew in the same step.
  for (auto& tie : m_ties) FollowJoint(*tie);
  // Zero substeps: Bullet advances by exactly `seconds` in one go instead of in fixed steps of its
  // own.
  m_bullet->world.stepSimulation(seconds, 0);
  PlaceObjects();
  return Contacts();
}

void BodyWorld::FollowColliders(const Space& space) {
  std::unordered_map<const Body*, Rigid*> simulated;
  for (auto& rigid : m_rigids) {
    rigid->parts.clear();
    if (!rigid->body.kinematic) simulated[&rigid->body] = rigid.get();
  }
  for (const Space::Place& place : space.Places()) {
    if (!place.collider || place.collider->trigger) continue;
    const auto owner = simulated.find(place.body);
    if (owner == simulated.end()) {
      FollowObstacle(place);
    } else if (place.shape.IsRound() || place.shape.IsBox()) {
      owner->second->parts.push_back(&place);
    }
  }
  std::erase_if(m_bullet->obstacles, [this](const auto& entry) {
    Obstacle& obstacle = *entry.second;
    // Obstacles not met in this step have gone. Their shape and pose still tell which sleepers to
    // wake.
    if (obstacle.lastStep == m_bullet->step) return false;
    WakeNear(obstacle.object);
    m_bullet->world.removeCollisionObject(&obstacle.object);
    return true;
  });
}

void BodyWorld::FollowObstacle(const Space::Place& place) {
  std::unique_ptr<Obstacle>& known = m_bullet->obstacles[place.collider->Id()];
  const bool isNew = !known;
  if (isNew) known = std::make_unique<Obstacle>();
  Obstacle& obstacle = *known;
  obstacle.parts = {&place};
  obstacle.lastStep = m_bullet->step;
  // Nothing changed: only `parts` and `lastStep` above had to be renewed, as the old pointers are
  // stale and the sweep would drop the obstacle.
  if (!isNew && obstacle.poseVersion == place.poseVersion && obstacle.form == place.form) return;

  BulletShape now = ToBullet(place.shape);
  // `is.size` stays as the shape was built, so many small changes add up until they reach 0.1 mm
  // and cause a rebuild. A size of zero never counts as alike.
  const bool keepsShape = !isNew && IsAlike(now.size, obstacle.is.size) && now.size != Vec3{0};
  obstacle.form = place.form;
  obstacle.poseVersion = place.poseVersion;
  // Once here at the old place and once at the end at the new one: sleepers may lose their support
  // or be run into.
  if (!isNew) WakeNear(obstacle.object);
  obstacle.object.setWorldTransform(now.pose);
  if (keepsShape) {
    m_bullet->world.updateSingleAabb(&obstacle.object);
  } else {
    // Before the old shape goes, as the world's contact pairs still refer to it.
    if (!isNew) m_bullet->world.removeCollisionObject(&obstacle.object);
    obstacle.is = std::move(now);
    obstacle.object.setCollisionShape(obstacle.is.shape.get());
    obstacle.object.setUserPointer(static_cast<Solid*>(&obstacle));
    obstacle.object.setFriction(1);  // Bullet multiplies both sides': the body's own count
    obstacle.object.setRestitution(1);
    m_bullet->world.addCollisionObject(&obstacle.object, btBroadphaseProxy::StaticFilter,
                                       btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
  }
  if (!isNew) WakeNear(obstacle.object);
}

// Bodies at rest don't notice by themselves that their ground moves away.
void BodyWorld::WakeNear(const btCollisionObject& moving) {
  struct Waker : btBroadphaseAabbCallback {
    bool process(const btBroadphaseProxy* proxy) override {
      static_cast<btCollisionObject*>(proxy->m_clientObject)->activate();
      return true;
    }
  } waker;
  btVector3 min, max;
  moving.getCollisionShape()->getAabb(moving.getWorldTransform(), min, max);
  m_bullet->broadphase.aabbTest(min, max, waker);
}

void BodyWorld::FollowBody(Rigid& rigid) {
  Body& body = rigid.body;
  std::vector<std::uint32_t> builtFrom;
  for (const Space::Place* part : rigid.parts) builtFrom.push_back(part->collider->Id());
  const bool fits = rigid.object && rigid.isSimulated == !body.kinematic && rigid.builtFrom == builtFrom;
  if (!fits) {
    Dismantle(rigid);
    rigid.builtFrom = std::move(builtFrom);
    Build(rigid);
  }
  btRigidBody& object = *rigid.object;
  // A version other than the one PlaceObjects noted means that code has moved the object. Bullet's
  // interpolation pose jumps along, or the jump would look like speed.
  if (!fits || rigid.poseVersion != body.Object().PoseVersion()) {
    object.setWorldTransform(PoseOf(body.Object()) * rigid.toCentre);
    object.setInterpolationWorldTransform(object.getWorldTransform());
    rigid.poseVersion = body.Object().PoseVersion();
    object.activate();
  }
  if (body.kinematic) {
    body.m_motion = {};
    return;
  }
  object.setDamping(body.drag, body.turnDrag);
  object.setFriction(body.friction);
  object.setRestitution(body.bounce);
  const btVector3 gravity = body.useGravity ? ToBullet(Physics::Gravity()) : btVector3(0, 0, 0);
  // Asleep, it wouldn't notice the change; woken in every step, it would never sleep.
  if (gravity != object.getGravity()) object.activate();
  object.setGravity(gravity);
  if (!body.m_motion.isNew) return;
  object.activate();
  // Velocities first: the turn impulse changes the angular velocity at once and would be
  // overwritten.
  object.setLinearVelocity(ToBullet(body.m_motion.velocity));
  object.setAngularVelocity(ToBullet(body.m_motion.turn));
  object.applyCentralForce(ToBullet(body.m_motion.force));
  object.applyTorqueImpulse(ToBullet(body.m_motion.turnImpulse));
}

// A single shape stays bare: Bullet sweeps only those, and what is thrown must not pass a wall.
btCollisionShape& BodyWorld::Assemble(Rigid& rigid) {
  const btTransform toObject = PoseOf(rigid.body.Object()).inverse();
  rigid.shapes.clear();
  for (const Space::Place* part : rigid.parts) rigid.shapes.push_back(ToBullet(part->shape));
  // A body without parts still needs a shape, for its inertia or to hold a joint; MayMeet keeps
  // this ball from touching anything.
  if (rigid.shapes.empty())
    rigid.shapes.push_back({std::make_unique<btSphereShape>(0.1f), PoseOf(rigid.body.Object())});
  if (rigid.shapes.size() == 1) {
    rigid.toCentre = toObject * rigid.shapes[0].pose;
    return *rigid.shapes[0].shape;
  }
  rigid.compound = std::make_unique<btCompoundShape>();
  // The centre of mass is the mean of the parts' centres, weighed by the volumes of their world
  // bounds: volumes 1 and 3 at x = 0 and x = 4 give (0 + 12) / 4 = 3.
  btVector3 centre(0, 0, 0);
  float volume = 0;
  for (const Space::Place* part : rigid.parts) {
    const Vec3 size = part->shape.WorldBounds().max - part->shape.WorldBounds().min;
    centre += ToBullet((part->shape.WorldBounds().min + size * 0.5f) * (size.x * size.y * size.z));
    volume += size.x * size.y * size.z;
  }
  rigid.toCentre = btTransform(btQuaternion::getIdentity(), toObject * (centre / volume));
  // From world to object to centre of mass, as Bullet turns a body about the origin of its shape.
  for (const BulletShape& shape : rigid.shapes)
    rigid.compound->addChildShape(rigid.toCentre.inverse() * toObject * shape.pose, shape.shape.get());
  return *rigid.compound;
}

void BodyWorld::Build(Rigid& rigid) {
  const Body& body = rigid.body;
  btCollisionShape& shape = Assemble(rigid);
  rigid.isSimulated = !body.kinematic;
  // Bullet takes a mass of 0 for immovable, so a simulated body must not get there.
  const float mass = rigid.isSimulated ? std::max(LeastMass, body.mass) : 0;
  btVector3 inertia(0, 0, 0);
  if (mass > 0) shape.calculateLocalInertia(mass, inertia);
  rigid.object = std::make_unique<btRigidBody>(mass, nullptr, &shape, inertia);
  rigid.object->setUserPointer(static_cast<Solid*>(&rigid));
  rigid.object->setFlags(BT_DISABLE_WORLD_GRAVITY);
  rigid.object->setRollingFriction(RollingFriction);
  rigid.object->setSpinningFriction(RollingFriction);
  if (!rigid.isSimulated) {  // only there for joints; its colliders are obstacles
    rigid.object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    m_bullet->world.addRigidBody(rigid.object.get(), 0, 0);
    return;
  }
  // Finds the thinnest half-width. A box of 0.05 by 0.14 by 0.2 gives 0.025: Bullet then sweeps a
  // sphere of 0.01875 when the body moves more than 0.0125 in a step.
  float thinnest = std::numeric_limits<float>::infinity();
  for (const BulletShape& part : rigid.shapes) {
    const bool isBox = part.shape->getShapeType() == BOX_SHAPE_PROXYTYPE;
    thinnest = std::min(thinnest, isBox ? std::min({part.size.x, part.size.y, part.size.z}) / 2 : part.size.x);
  }
  if (!rigid.parts.empty()) {
    rigid.object->setCcdSweptSphereRadius(0.75f * thinnest);
    rigid.object->setCcdMotionThreshold(0.5f * thinnest);
  }
  m_bullet->world.addRigidBody(rigid.object.get());
}

void BodyWorld::Dismantle(Rigid& rigid) {
  if (!rigid.object) return;
  // Constraints refer to both bodies and must go first.
  for (auto& tie : m_ties)
    if (tie->own == rigid.object.get() || tie->other == rigid.object.get()) Loosen(*tie);
  m_bullet->world.removeRigidBody(rigid.object.get());
  rigid.object.reset();
}

BodyWorld::Rigid* BodyWorld::Find(const Body* body) const {
  const auto found = std::ranges::find_if(m_rigids, [&](const auto& rigid) { return &rigid->body == body; });
  return found == m_rigids.end() ? nullptr : found->get();
}

void BodyWorld::FollowJoint(Tie& tie) {
  if (tie.constraint) return;
  const Joint& joint = tie.joint;
  const Rigid *own = Find(joint.Object().Find<Body>().Get()), *other = Find(joint.to.Get());
  if (!own || !other || (!own->isSimulated && !other->isSimulated)) return;
  // Bullet twists about the x axis of its frame, so that axis is turned onto the limb.
  const btQuaternion along = shortestArcQuat({1, 0, 0}, ToBullet(glm::normalize(joint.axis)));
  const btTransform here(along, ToBullet(joint.anchor * joint.Object().Scale()));
  const btTransform rest(ToBullet(joint.m_restRotation), ToBullet(joint.m_restPosition));
  tie.own = own->object.get();
  tie.other = other->object.get();
  // Both frames coincide in the resting pose, so the angles start at 0: a limb 0.5 from the other
  // body with its anchor at -0.5 has the frame at 0.5 - 0.5 = 0 in the other's space. Linear
  // limits stay at zero, which keeps the anchors together.
  tie.constraint = std::make_unique<btGeneric6DofSpring2Constraint>(
      *tie.other, *tie.own, other->toCentre.inverse() * rest * here, own->toCentre.inverse() * here);
  // The middle angle is ambiguous from 90 degrees on, hence the 89.
  const Vec3 most = glm::radians(Vec3(joint.twist, std::min(joint.swing, 89.0f), joint.sideSwing));
  tie.constraint->setAngularLowerLimit(ToBullet(-most));
  tie.constraint->setAngularUpperLimit(ToBullet(most));
  for (int axis = 3; axis < 6; ++axis) {
    tie.constraint->enableMotor(axis, true);  // which only brakes
    tie.constraint->setMaxMotorForce(axis, JointFriction);
    tie.constraint->setParam(BT_CONSTRAINT_STOP_ERP, LimitHardness, axis);
  }
  // Above Bullet's usual thresholds, so that limbs jostling each other still fall asleep.
  for (btRigidBody* limb : {tie.own, tie.other}) limb->setSleepingThresholds(LimbSleepSpeed, LimbSleepTurnSpeed);
  m_bullet->world.addConstraint(tie.constraint.get(), true);
}

void BodyWorld::Loosen(Tie& tie) {
  if (tie.constraint) m_bullet->world.removeConstraint(tie.constraint.get());
  tie.constraint.reset();
  tie.own = tie.other = nullptr;
}

void BodyWorld::PlaceObjects() {
  std::vector<std::pair<int, Rigid*>> moved;
  for (auto& rigid : m_rigids) {
    if (!rigid->isSimulated) continue;
    Body& body = rigid->body;
    // The forces go back to zero with this, so each acts in one step only.
    body.m_motion = {FromBullet(rigid->object->getLinearVelocity()), FromBullet(rigid->object->getAngularVelocity())};
    body.m_motion.isNew = false;
    if (rigid->object->isActive()) moved.emplace_back(DepthOf(body.Object()), rigid.get());
  }
  std::ranges::stable_sort(moved, {}, &std::pair<int, Rigid*>::first);  // parents carry their children along
  for (auto& [depth, rigid] : moved) {
    const btTransform pose = rigid->object->getWorldTransform() * rigid->toCentre.inverse();
    rigid->body.Object().SetPosition(FromBullet(pose.getOrigin()));
    rigid->body.Object().SetRotation(FromBullet(pose.getRotation()));
  }
  // Only after all are placed, as moving a parent changes its children's pose too; noted earlier,
  // the version would make that look like a move by code.
  for (auto& rigid : m_rigids) {
    rigid->body.Object().ToWorld();
    rigid->poseVersion = rigid->body.Object().PoseVersion();
  }
}

std::vector<Touch> BodyWorld::Contacts() const {
  std::vector<Touch> contacts;
  for (int i = 0; i < m_bullet->dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *m_bullet->dispatcher.getManifoldByIndexInternal(i);
    // Also makes sure that both sides have parts, which are dereferenced below.
    if (!m_bullet->dispatcher.needsResponse(manifold.getBody0(), manifold.getBody1())) continue;
    for (int k = 0; k < manifold.getNumContacts(); ++k) {
      const btManifoldPoint& point = manifold.getContactPoint(k);
      // Bullet keeps points of shapes that are merely near: a gap of 0.008 counts as a touch, one
      // of 0.02 doesn't. A pair with several points yields several touches.
      if (point.getDistance() > ContactDistance) continue;
      contacts.emplace_back(*Solid::Of(*manifold.getBody0()).Part(point.m_index0),
                            *Solid::Of(*manifold.getBody1()).Part(point.m_index1));
    }
  }
  return contacts;
}

}  // namespace engine
