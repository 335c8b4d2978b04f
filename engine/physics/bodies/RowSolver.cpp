#include "engine/physics/bodies/RowSolver.h"

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

using Lanes = float __attribute__((vector_size(16)));

// Copies: Bullet doesn't align its vectors.
Lanes Read(const btVector3& vector) {
  Lanes lanes;
  std::memcpy(&lanes, vector.m_floats, sizeof lanes);
  return lanes;
}

void Add(btVector3& vector, Lanes more) {
  more += Read(vector);
  std::memcpy(vector.m_floats, &more, sizeof more);
}

// Returns by how much their speeds differed.
float Solve(btSolverBody& a, btSolverBody& b, const btSolverConstraint& row) {
  const Lanes alongA = Read(row.m_contactNormal1), alongB = Read(row.m_contactNormal2);
  const Lanes speeds =
      alongA * Read(a.getDeltaLinearVelocity()) + Read(row.m_relpos1CrossNormal) * Read(a.getDeltaAngularVelocity()) +
      alongB * Read(b.getDeltaLinearVelocity()) + Read(row.m_relpos2CrossNormal) * Read(b.getDeltaAngularVelocity());
  const float speed = speeds[0] + speeds[1] + speeds[2];
  const float before = row.m_appliedImpulse;
  const float wanted = before + row.m_rhs - before * row.m_cfm - speed * row.m_jacDiagABInv;
  row.m_appliedImpulse = std::clamp(wanted, row.m_lowerLimit, row.m_upperLimit);
  const float impulse = row.m_appliedImpulse - before;
  Add(a.internalGetDeltaLinearVelocity(), alongA * Read(a.internalGetInvMass()) * impulse);
  Add(a.internalGetDeltaAngularVelocity(), Read(row.m_angularComponentA) * impulse);
  Add(b.internalGetDeltaLinearVelocity(), alongB * Read(b.internalGetInvMass()) * impulse);
  Add(b.internalGetDeltaAngularVelocity(), Read(row.m_angularComponentB) * impulse);
  return impulse / row.m_jacDiagABInv;
}

// Neighbours in the list mostly hold the same bodies: it is read in several places in turn.
void TakeTurns(btAlignedObjectArray<int>& order) {
  constexpr int Places = 8;
  const int count = order.size(), each = (count + Places - 1) / Places;
  int next = 0;
  for (int row = 0; row < each; ++row)
    for (int place = row; place < count; place += each) order[next++] = place;
}

}  // namespace

float RowSolver::Solve(const btSolverConstraint& row) {
  return engine::Solve(m_tmpSolverBodyPool[row.m_solverBodyIdA], m_tmpSolverBodyPool[row.m_solverBodyIdB], row);
}

// Holds back by as much as the contact is pressed.
float RowSolver::SolveFriction(btConstraintArray& rows, int index, float mostPressure) {
  btSolverConstraint& row = rows[index];
  const float pressure = m_tmpSolverContactConstraintPool[row.m_frictionIndex].m_appliedImpulse;
  if (pressure <= 0) return 0;
  row.m_upperLimit = row.m_friction * std::min(pressure, mostPressure);
  row.m_lowerLimit = -row.m_upperLimit;
  return Solve(row);
}

btScalar RowSolver::solveGroupCacheFriendlySetup(btCollisionObject** bodies, int bodyCount,
                                                 btPersistentManifold** manifolds, int manifoldCount,
                                                 btTypedConstraint** constraints, int constraintCount,
                                                 const btContactSolverInfo& info, btIDebugDraw* draw) {
  const btScalar result = btSequentialImpulseConstraintSolver::solveGroupCacheFriendlySetup(
      bodies, bodyCount, manifolds, manifoldCount, constraints, constraintCount, info, draw);
  TakeTurns(m_orderNonContactConstraintPool);
  TakeTurns(m_orderTmpConstraintPool);
  TakeTurns(m_orderFrictionConstraintPool);
  return result;
}

btScalar RowSolver::solveSingleIteration(int, btCollisionObject**, int, btPersistentManifold**, int,
                                         btTypedConstraint**, int, const btContactSolverInfo&, btIDebugDraw*) {
  float most = 0;
  const auto note = [&most](float speed) { most = std::max(most, std::abs(speed)); };
  for (int i = 0; i < m_orderNonContactConstraintPool.size(); ++i)
    note(Solve(m_tmpSolverNonContactConstraintPool[m_orderNonContactConstraintPool[i]]));
  for (int i = 0; i < m_orderTmpConstraintPool.size(); ++i)
    note(Solve(m_tmpSolverContactConstraintPool[m_orderTmpConstraintPool[i]]));
  for (int i = 0; i < m_orderFrictionConstraintPool.size(); ++i)
    note(SolveFriction(m_tmpSolverContactFrictionConstraintPool, m_orderFrictionConstraintPool[i], INFINITY));
  for (int i = 0; i < m_tmpSolverContactRollingFrictionConstraintPool.size(); ++i)
    note(SolveFriction(m_tmpSolverContactRollingFrictionConstraintPool, i, 1));
  return most * most;
}

}  // namespace engine
