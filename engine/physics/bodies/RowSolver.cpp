#include "engine/physics/bodies/RowSolver.h"

#include <algorithm>

namespace engine {
namespace {

void Solve(btSolverBody& a, btSolverBody& b, const btSolverConstraint& row) {
  const Lanes alongA = Read(row.m_contactNormal1), alongB = Read(row.m_contactNormal2);
  const Lanes speeds =
      alongA * Read(a.getDeltaLinearVelocity()) + Read(row.m_relpos1CrossNormal) * Read(a.getDeltaAngularVelocity()) +
      alongB * Read(b.getDeltaLinearVelocity()) + Read(row.m_relpos2CrossNormal) * Read(b.getDeltaAngularVelocity());
  const float before = row.m_appliedImpulse;
  const float wanted = before + row.m_rhs - before * row.m_cfm - Sum(speeds) * row.m_jacDiagABInv;
  row.m_appliedImpulse = std::clamp(wanted, row.m_lowerLimit, row.m_upperLimit);
  const float impulse = row.m_appliedImpulse - before;
  Increase(a.internalGetDeltaLinearVelocity(), alongA * Read(a.internalGetInvMass()) * impulse);
  Increase(a.internalGetDeltaAngularVelocity(), Read(row.m_angularComponentA) * impulse);
  Increase(b.internalGetDeltaLinearVelocity(), alongB * Read(b.internalGetInvMass()) * impulse);
  Increase(b.internalGetDeltaAngularVelocity(), Read(row.m_angularComponentB) * impulse);
}

// Visits the first entry of each eighth of a list, then the second of each, and so on. Neighbours in the list mostly
// change the same bodies, so the processor would have to finish one before it can begin the next.
template <class Visit> void InTurns(int count, Visit&& visit) {
  constexpr int Places = 8;
  const int each = (count + Places - 1) / Places;
  for (int row = 0; row < each; ++row)
    for (int place = row; place < count; place += each) visit(place);
}

void TakeTurns(btAlignedObjectArray<int>& order) {
  int next = 0;
  InTurns(order.size(), [&](int place) { order[next++] = place; });
}

}  // namespace

void RowSolver::Solve(const btSolverConstraint& row) {
  engine::Solve(m_tmpSolverBodyPool[row.m_solverBodyIdA], m_tmpSolverBodyPool[row.m_solverBodyIdB], row);
}

// The harder two bodies press on each other, the more friction they have. Pressure above `mostPressure` adds none.
void RowSolver::SolveFriction(btConstraintArray& rows, int index, float mostPressure) {
  btSolverConstraint& row = rows[index];
  const float pressure = m_tmpSolverContactConstraintPool[row.m_frictionIndex].m_appliedImpulse;
  if (pressure <= 0) return;
  row.m_upperLimit = row.m_friction * std::min(pressure, mostPressure);
  row.m_lowerLimit = -row.m_upperLimit;
  Solve(row);
}

void RowSolver::convertJoints(btTypedConstraint** joints, int count, const btContactSolverInfo& info) {
  m_tmpSolverNonContactConstraintPool.resizeNoInitialize(0);
  m_joints.Clear();
  InTurns(count, [&](int place) {
    auto& joint = static_cast<btGeneric6DofSpring2Constraint&>(*joints[place]);
    const int trunk = getOrInitSolverBody(joint.getRigidBodyA(), info.m_timeStep);
    const int limb = getOrInitSolverBody(joint.getRigidBodyB(), info.m_timeStep);
    m_joints.Add(joint, {trunk, limb}, m_tmpSolverBodyPool, info.m_timeStep);
  });
}

btScalar RowSolver::solveGroupCacheFriendlySetup(btCollisionObject** bodies, int bodyCount,
                                                 btPersistentManifold** manifolds, int manifoldCount,
                                                 btTypedConstraint** constraints, int constraintCount,
                                                 const btContactSolverInfo& info, btIDebugDraw* draw) {
  const btScalar result = btSequentialImpulseConstraintSolver::solveGroupCacheFriendlySetup(
      bodies, bodyCount, manifolds, manifoldCount, constraints, constraintCount, info, draw);
  TakeTurns(m_orderTmpConstraintPool);
  TakeTurns(m_orderFrictionConstraintPool);
  return result;
}

btScalar RowSolver::solveSingleIteration(int, btCollisionObject**, int, btPersistentManifold**, int,
                                         btTypedConstraint**, int, const btContactSolverInfo&, btIDebugDraw*) {
  m_joints.Solve(m_tmpSolverBodyPool);
  for (int i = 0; i < m_orderTmpConstraintPool.size(); ++i)
    Solve(m_tmpSolverContactConstraintPool[m_orderTmpConstraintPool[i]]);
  for (int i = 0; i < m_orderFrictionConstraintPool.size(); ++i)
    SolveFriction(m_tmpSolverContactFrictionConstraintPool, m_orderFrictionConstraintPool[i], INFINITY);
  for (int i = 0; i < m_tmpSolverContactRollingFrictionConstraintPool.size(); ++i)
    SolveFriction(m_tmpSolverContactRollingFrictionConstraintPool, i, 1);
  return 1;  // stands for the error that is left; after a 0 Bullet would skip the other iterations
}

}  // namespace engine
