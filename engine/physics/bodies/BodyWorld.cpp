/*
 * Keeps a Bullet world in step with the scene and runs it. A step sorts the colliders into
 * obstacles and parts of moving bodies, decides which bodies take part, builds or dismantles their
 * Bullet objects, fastens the joints between them, simulates once and writes the poses back to the
 * scene. Constraints refer to the Bullet objects of two bodies, so they are loosened before either
 * object goes, and fastened again once both exist.
 */
#include "engine/physics/bodies/BodyWorld.h"

#include <algorithm>

#include "engine/physics/bodies/RigidBody.h"
#include "engine/physics/bodies/Surroundings.h"

namespace engine {
namespace {

constexpr float ContactDistance = 0.01f;

constexpr int SolverIterations = 12;

int DepthOf(const SceneObject& object) {
  int depth = 0;
  for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent()) ++depth;
  return depth;
}

}  // namespace

// A Joint with its counterpart in Bullet: a constraint, which exists only while the joint's bodies are simulated.
struct BodyWorld::Tie {
  Joint& joint;
  Ref<Body> body = nullptr;  // on the joint's own object
  const RigidBody *own = nullptr, *other = nullptr;
  std::unique_ptr<btGeneric6DofSpring2Constraint> constraint = nullptr;
};

BodyWorld::BodyWorld()
    : m_bullet(std::make_unique<BulletWorld>()), m_surroundings(std::make_unique<Surroundings>(*m_bullet)) {
  m_bullet->world.getSolverInfo().m_numIterations = SolverIterations;
  m_bullet->world.setForceUpdateAllAabbs(false);  // Surroundings updates the box of each obstacle that moves
}

// Members go in reverse order of declaration: first the ties, then the rigid bodies, and Bullet's
// world last, since the others refer to it.
BodyWorld::~BodyWorld() = default;

void BodyWorld::Add(Body& body) {
  m_rigids.push_back(std::make_unique<RigidBody>(body, *m_bullet));
  m_byBody[&body] = m_rigids.back().get();
  m_knowsMap = false;  // the body may have come with a new map
}

void BodyWorld::Remove(Body& body) {
  const RigidBody* gone = Find(&body);
  if (!gone) return;
  LoosenAll(*gone);
  m_byBody.erase(&body);
  std::erase_if(m_rigids, [&](const auto& rigid) { return rigid.get() == gone; });
}

void BodyWorld::Add(Joint& joint) { m_ties.push_back(std::make_unique<Tie>(Tie{joint})); }

void BodyWorld::Remove(Joint& joint) {
  std::erase_if(m_ties, [&](const auto& tie) {
    if (&tie->joint != &joint) return false;
    Loosen(*tie);
    return true;
  });
}

std::vector<TouchingPair> BodyWorld::Step(const Space& space, float seconds) {
  // Also true if there are no bodies at all, hence the question below whether m_rigids is empty.
  if (std::ranges::all_of(m_rigids, [](const auto& rigid) { return rigid->Owner().kinematic; })) {
    for (auto& rigid : m_rigids) rigid->ForgetMotion();
    // Bullet gets the map now, although nothing moves yet: that takes some milliseconds, which the first death in a
    // battle can't spare.
    if (!m_rigids.empty() && !std::exchange(m_knowsMap, true)) FollowColliders(space);
    return {};
  }
  FollowColliders(space);
  FindWhoTakesPart();
  for (auto& rigid : m_rigids) {
    if (!rigid->takesPart) {
      if (rigid->Object()) LoosenAll(*rigid);
      rigid->Dismantle();
      rigid->ForgetMotion();
      continue;
    }
    // Building makes a new Bullet object, so constraints to the old one have to go. The loop over
    // m_ties below fastens them again in the same step.
    if (rigid->IsOutdated()) {
      LoosenAll(*rigid);
      rigid->Dismantle();
      rigid->Build();
    }
    rigid->TakeChanges(seconds);
  }
  for (auto& tie : m_ties)
    if (!tie->constraint) Fasten(*tie);
  // With 0 substeps Bullet makes one step of exactly this length, instead of dividing it into
  // fixed ones.
  m_bullet->world.stepSimulation(seconds, 0);
  PlaceObjects(seconds);
  return Contacts();
}

void BodyWorld::FollowColliders(const Space& space) {
  for (auto& rigid : m_rigids) rigid->parts.clear();
  for (const Space::Place& place : space.Places()) {
    if (!place.collider || place.collider->trigger) continue;
    RigidBody* owner = place.body ? Find(place.body) : nullptr;
    // A kinematic body's colliders are obstacles to others, even when a joint makes the body
    // itself take part. A mesh on a moving body is left out, since its triangles stand in the
    // world and can't move along.
    if (!owner || owner->Owner().kinematic) {
      m_surroundings->Follow(place);
    } else if (place.shape.IsRound() || place.shape.IsBox()) {
      owner->parts.push_back(&place);
    }
  }
  m_surroundings->RemoveOthers();
}

// Only bodies that move by themselves are simulated, and those joined to them. So the dozens of bodies in living
// players' ragdolls cost nothing.
void BodyWorld::FindWhoTakesPart() {
  for (auto& rigid : m_rigids) rigid->takesPart = !rigid->Owner().kinematic;
  for (auto& tie : m_ties) {
    if (!tie->body) tie->body = tie->joint.Object().Find<Body>();
    RigidBody *own = Find(tie->body.Get()), *other = Find(tie->joint.to.Get());
    if (!own || !other) continue;
    own->isLimb = other->isLimb = true;
    // Asks for kinematic, not takesPart, so it reaches no further than one joint: in a chain of A,
    // which moves by itself, and the kinematic B and C, B takes part and C doesn't.
    if (own->Owner().kinematic != other->Owner().kinematic) own->takesPart = other->takesPart = true;
  }
}

RigidBody* BodyWorld::Find(const Body* body) const {
  const auto found = m_byBody.find(body);
  return found == m_byBody.end() ? nullptr : found->second;
}

void BodyWorld::Fasten(Tie& tie) {
  const Joint& joint = tie.joint;
  const RigidBody *own = Find(tie.body.Get()), *other = Find(joint.to.Get());
  if (!own || !other || own == other || !own->takesPart || !other->takesPart) return;
  // The joint's x axis is its twist axis. Both frames describe the same place at rest, seen from
  // each body's centre, so the angles are 0 in the rest pose and the limits count from there.
  const btQuaternion along = shortestArcQuat({1, 0, 0}, ToBullet(Normalized(joint.axis)));
  const btTransform here(along, ToBullet(joint.anchor * joint.Object().Scale()));
  const btTransform rest(ToBullet(joint.m_restRotation), ToBullet(joint.m_restPosition));
  auto constraint = std::make_unique<btGeneric6DofSpring2Constraint>(
      *other->Object(), *own->Object(), other->ToCentre().inverse() * rest * here, own->ToCentre().inverse() * here);
  constexpr float mostSwing = 89;  // Bullet can't tell larger angles apart
  const Vec3 most = glm::radians(Vec3(joint.twist, std::min(joint.swing, mostSwing), joint.sideSwing));
  constraint->setAngularLowerLimit(ToBullet(-most));
  constraint->setAngularUpperLimit(ToBullet(most));
  for (const RigidBody* limb : {own, other}) {
    limb->Object()->setRollingFriction(0);  // joints hold limbs; rolling friction would triple the work of each contact
    limb->Object()->setSpinningFriction(0);
  }
  m_bullet->world.addConstraint(constraint.get(), true);
  tie.own = own;
  tie.other = other;
  tie.constraint = std::move(constraint);
}

void BodyWorld::Loosen(Tie& tie) {
  // The world holds a plain pointer, so it must let go of the constraint before that is destroyed.
  if (tie.constraint) m_bullet->world.removeConstraint(tie.constraint.get());
  tie.constraint.reset();
}

void BodyWorld::LoosenAll(const RigidBody& rigid) {
  for (auto& tie : m_ties)
    if (tie->own == &rigid || tie->other == &rigid) Loosen(*tie);
}

void BodyWorld::PlaceObjects(float seconds) {
  std::vector<std::pair<int, RigidBody*>> moved;
  for (auto& rigid : m_rigids) {
    if (!rigid->takesPart || !rigid->IsSimulated()) continue;
    rigid->GiveMotion(seconds);
    // A sleeping body hasn't moved, so its object needs no placing.
    if (rigid->Object()->isActive()) moved.emplace_back(DepthOf(rigid->Owner().Object()), rigid.get());
  }
  std::ranges::stable_sort(moved, {}, &std::pair<int, RigidBody*>::first);  // parents first: they move their children
  for (auto& [depth, rigid] : moved) rigid->PlaceObject();
  // Only now are the poses final, since placing a parent moves the objects below it.
  for (auto& rigid : m_rigids)
    if (rigid->takesPart) rigid->RememberPose();
}

std::vector<TouchingPair> BodyWorld::Contacts() const {
  std::vector<TouchingPair> contacts;
  BulletDispatcher& dispatcher = m_bullet->dispatcher;
  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
    const btCollisionObject &one = *manifold.getBody0(), &other = *manifold.getBody1();
    // Besides filtering, this makes sure that both have at least one part, so Part gives no null
    // below.
    if (!dispatcher.needsResponse(&one, &other)) continue;
    for (int k = 0; k < manifold.getNumContacts(); ++k) {
      const btManifoldPoint& point = manifold.getContactPoint(k);
      if (point.getDistance() > ContactDistance) continue;
      // One pair for every point: two colliders that touch in four points are reported four times.
      contacts.emplace_back(*Solid::Of(one).Part(point.m_index0), *Solid::Of(other).Part(point.m_index1));
    }
  }
  return contacts;
}

}  // namespace engine
