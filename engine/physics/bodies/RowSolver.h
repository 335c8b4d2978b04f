#pragma once
#include "engine/physics/bodies/JointSolver.h"

namespace engine {

// Bullet's solver for contacts, made faster. A row is one direction in which a contact holds two bodies. Each row is
// worked out in whole vectors. Rows of different bodies take turns, so that the processor needn't finish one before it
// begins the next. Joints have a solver of their own.
class RowSolver : public btSequentialImpulseConstraintSolver {
 protected:
  void convertJoints(btTypedConstraint** joints, int count, const btContactSolverInfo& info) override;
  btScalar solveGroupCacheFriendlySetup(btCollisionObject** bodies, int bodyCount, btPersistentManifold** manifolds,
                                        int manifoldCount, btTypedConstraint** constraints, int constraintCount,
                                        const btContactSolverInfo& info, btIDebugDraw* draw) override;
  btScalar solveSingleIteration(int iteration, btCollisionObject** bodies, int bodyCount,
                                btPersistentManifold** manifolds, int manifoldCount, btTypedConstraint** constraints,
                                int constraintCount, const btContactSolverInfo& info, btIDebugDraw* draw) override;

 private:
  void Solve(const btSolverConstraint& row);
  void SolveFriction(btConstraintArray& rows, int index, float mostPressure);

  JointSolver m_joints;
};

}  // namespace engine
