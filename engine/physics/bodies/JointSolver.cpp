/*
 * Solves joints by impulses that are improved a little in each pass. Add turns a joint into rows:
 * one Pull that holds its point together, three Turns that act as friction, and one more Turn for
 * each angle at or beyond its limit. Solve goes over these rows and changes the delta speeds of
 * the solver bodies, with opposite impulses on trunk and limb. Arms, axes and wanted speeds are
 * measured once, in Add, so the rows fit only the step they were made in.
 */
#include "engine/physics/bodies/JointSolver.h"

#include <algorithm>

namespace engine {
namespace {

// Tuned by throwing 7200 ragdolls about the map Foundry. Half of them lie still after 2 seconds, all but 3 after 5.
// Joints then gape by 0.1 mm, one in a thousand by 2 mm, and one limb in a hundred lies bent 3 degrees too far.
constexpr float GapHardness = 0.8f;    // share of a gap that is closed in each step
constexpr float LimitHardness = 0.2f;  // share of a bend beyond its limit that is taken back in each step
constexpr float MostBendBack = 10;     // radians a second
constexpr float Friction = 3;          // newton metres about each axis

// The matrix that turns a vector into its cross product with `arm`.
btMatrix3x3 Crossing(const btVector3& arm) {
  return {0, -arm.z(), arm.y(), arm.z(), 0, -arm.x(), -arm.y(), arm.x(), 0};
}

// The speed before any impulses of the solver, with this step's outer forces such as gravity
// included. Solve reads the deltas itself.
btVector3 SpeedAt(const btVector3& arm, const btSolverBody& body) {
  btVector3 speed;
  body.getVelocityInLocalPointNoDelta(arm, speed);
  return speed;
}

btVector3 TurnOf(const btSolverBody& body) { return body.m_angularVelocity + body.m_externalTorqueImpulse; }

}  // namespace

void JointSolver::Clear() {
  m_pulls.clear();
  m_turns.clear();
}

void JointSolver::Add(btGeneric6DofSpring2Constraint& joint, Pair pair, const Bodies& bodies, float seconds) {
  // Brings the frames, axes and angles up to date, which the rest of Add reads.
  joint.calculateTransforms();
  AddPull(joint, pair, bodies, seconds);
  const btVector3 turn = TurnOf(bodies[pair.limb]) - TurnOf(bodies[pair.trunk]);
  const float brake = Friction * seconds;
  for (const btVector3& axis : {btVector3(1, 0, 0), btVector3(0, 1, 0), btVector3(0, 0, 1)})
    AddTurn(joint, pair, {.axis = axis, .speed = -turn.dot(axis), .least = -brake, .most = brake});
  for (int i = 0; i < 3; ++i) {
    const float angle = joint.getAngle(i), excess = std::abs(angle) - joint.getRotationalLimitMotor(i)->m_hiLimit;
    if (excess < 0) continue;
    const btVector3 back = joint.getAxis(i) * (angle > 0 ? 1 : -1);
    // At 1/60 s an excess of 0.5 gives 0.5 * 0.2 * 60 = 6 radians a second; an excess of 1 would
    // give 12 and is held at 10. With least at 0 the limb is pushed back, but not kept from
    // leaving the limit inwards.
    const float speed = std::min(excess * LimitHardness / seconds, MostBendBack);
    AddTurn(joint, pair, {.axis = back, .speed = speed - turn.dot(back), .least = 0, .most = INFINITY});
  }
}

void JointSolver::AddPull(const btGeneric6DofSpring2Constraint& joint, Pair pair, const Bodies& bodies, float seconds) {
  const btRigidBody &trunk = joint.getRigidBodyA(), &limb = joint.getRigidBodyB();
  const btVector3 onTrunk = joint.getCalculatedTransformA().getOrigin();
  const btVector3 onLimb = joint.getCalculatedTransformB().getOrigin();
  const btVector3 trunkArm = onTrunk - trunk.getCenterOfMassPosition();
  const btVector3 limbArm = onLimb - limb.getCenterOfMassPosition();
  const btMatrix3x3 trunkTurn = trunk.getInvInertiaTensorWorld() * Crossing(trunkArm);
  const btMatrix3x3 limbTurn = limb.getInvInertiaTensorWorld() * Crossing(limbArm);
  // Tells how fast the two sides of the point part for an impulse there, from the bodies' masses
  // and inertia. Its inverse solves all three directions at once; it exists only if at least one
  // body can be moved.
  const btMatrix3x3 softness = btMatrix3x3::getIdentity() * (trunk.getInvMass() + limb.getInvMass()) -
                               Crossing(trunkArm) * trunkTurn - Crossing(limbArm) * limbTurn;
  const btVector3 apart = SpeedAt(limbArm, bodies[pair.limb]) - SpeedAt(trunkArm, bodies[pair.trunk]);
  // A gap of 1 cm at 1/60 s asks for 0.01 * 0.8 * 60 = 0.48 metres a second, less what the sides
  // already do.
  m_pulls.push_back({.pair = pair,
                     .speed = Read((onTrunk - onLimb) * (GapHardness / seconds) - apart),
                     .hardness = Matrix(softness.inverse()),
                     .trunkArm = Read(trunkArm),
                     .limbArm = Read(limbArm),
                     .trunkTurn = Matrix(trunkTurn),
                     .limbTurn = Matrix(limbTurn)});
}

void JointSolver::AddTurn(const btGeneric6DofSpring2Constraint& joint, Pair pair, const Wish& wish) {
  const btVector3 trunkTurn = joint.getRigidBodyA().getInvInertiaTensorWorld() * wish.axis;
  const btVector3 limbTurn = joint.getRigidBodyB().getInvInertiaTensorWorld() * wish.axis;
  m_turns.push_back({.pair = pair,
                     .axis = Read(wish.axis),
                     .speed = wish.speed,
                     .hardness = 1 / wish.axis.dot(trunkTurn + limbTurn),
                     .least = wish.least,
                     .most = wish.most,
                     .trunkTurn = Read(trunkTurn),
                     .limbTurn = Read(limbTurn)});
}

void JointSolver::Solve(Bodies& bodies) {
  // Turning moves the joints' points apart, so the pulls come last and have the final word in each
  // pass.
  for (Turn& turn : m_turns) Solve(turn, bodies[turn.pair.trunk], bodies[turn.pair.limb]);
  for (const Pull& pull : m_pulls) Solve(pull, bodies[pull.pair.trunk], bodies[pull.pair.limb]);
}

void JointSolver::Solve(Turn& turn, btSolverBody& trunk, btSolverBody& limb) {
  const float speed = Sum(turn.axis * (Read(limb.getDeltaAngularVelocity()) - Read(trunk.getDeltaAngularVelocity())));
  const float before = turn.impulse;
  // The sum over all passes is clamped, not the single change, so a later pass can take back what
  // an earlier one gave too much. With most = 0.05, 0.04 so far and 0.03 wanted, only 0.01 is
  // added.
  turn.impulse = std::clamp(before + (turn.speed - speed) * turn.hardness, turn.least, turn.most);
  Increase(trunk.internalGetDeltaAngularVelocity(), turn.trunkTurn * (before - turn.impulse));
  Increase(limb.internalGetDeltaAngularVelocity(), turn.limbTurn * (turn.impulse - before));
}

void JointSolver::Solve(const Pull& pull, btSolverBody& trunk, btSolverBody& limb) {
  const Lanes apart = Read(limb.getDeltaLinearVelocity()) + Cross(Read(limb.getDeltaAngularVelocity()), pull.limbArm) -
                      Read(trunk.getDeltaLinearVelocity()) -
                      Cross(Read(trunk.getDeltaAngularVelocity()), pull.trunkArm);
  const Lanes impulse = pull.hardness * (pull.speed - apart);
  Increase(trunk.internalGetDeltaLinearVelocity(), -impulse * Read(trunk.internalGetInvMass()));
  Increase(trunk.internalGetDeltaAngularVelocity(), -(pull.trunkTurn * impulse));
  Increase(limb.internalGetDeltaLinearVelocity(), impulse * Read(limb.internalGetInvMass()));
  Increase(limb.internalGetDeltaAngularVelocity(), pull.limbTurn * impulse);
}

}  // namespace engine
