#pragma once
#include "engine/physics/bodies/JointSolver.h"

namespace engine {

// Bullet's solver with a processor in mind: it takes vectors at once, and in turn what has nothing to do with each other,
// so that nothing waits for the one before. Joints have their own part; a row is one direction in which a contact holds
// two bodies.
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
