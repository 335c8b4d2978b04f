/*
 * Keeps what code asks of a body until the simulation takes it. The setters pass through one check
 * and write to `m_motion`, which the next step reads and then replaces with the outcome. Bodies
 * and joints enter that simulation when enabled and leave it when disabled.
 */
#include "engine/physics/Body.h"

#include "engine/assets/Record.h"
#include "engine/core/Log.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/bodies/BodyWorld.h"
#include "engine/physics/space/Space.h"

namespace engine {

// Refuses a vector with a log entry if it isn't finite, silently if the body is kinematic;
// otherwise marks the motion as new, without which the step wouldn't read it.
bool Body::Takes(Vec3 vector, const char* method) {
  if (!IsFinite(vector))
    Log::Error(std::string("Body.") + method + " on " + Object().name + ": a vector that isn't finite");
  if (!IsFinite(vector) || kinematic) return false;
  m_motion.isNew = true;
  return true;
}

void Body::SetVelocity(Vec3 velocity) {
  if (!Takes(velocity, "SetVelocity")) return;
  m_motion.velocity = velocity;
  m_motion.sinceMiddle = 0;
}

void Body::AddForce(Vec3 force) {
  if (Takes(force, "AddForce")) m_motion.force += force;
}

void Body::AddImpulse(Vec3 impulse) {
  if (Takes(impulse, "AddImpulse")) m_motion.velocity += impulse / std::max(mass, LeastMass);
}

void Body::AddTurnImpulse(Vec3 impulse) {
  if (Takes(impulse, "AddTurnImpulse")) m_motion.turnImpulse += impulse;
}

void Body::OnCreate() { Space::Current().AddMover(Object(), this); }

void Body::OnEnable() { Simulation::Current().Bodies().Add(*this); }

void Body::OnDisable() {
  Simulation::Current().Bodies().Remove(*this);
  m_motion = {};
}

void Body::OnDestroy() { Space::Current().RemoveMover(Object(), this); }

void Joint::OnCreate() {
  if (!to) return;
  // Kept in the other's space, so the pair may be placed anyhow later.
  const Quat toOther = glm::inverse(to->Object().Rotation());
  m_restPosition = toOther * (Object().Position() - to->Object().Position());
  m_restRotation = toOther * Object().Rotation();
}

void Joint::OnEnable() { Simulation::Current().Bodies().Add(*this); }

void Joint::OnDisable() { Simulation::Current().Bodies().Remove(*this); }

static const Registered<Body> body;
static const Registered<Joint> joint;

}  // namespace engine
