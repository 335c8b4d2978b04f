#pragma once
#include <btBulletDynamicsCommon.h>

namespace engine {

// Bullet's solver with a processor in mind: it takes vectors at once, and in turn the rows of bodies that have nothing to
// do with each other, so that none waits for the one before. (A row is one direction in which a joint or a contact holds
// two bodies.)
class RowSolver : public btSequentialImpulseConstraintSolver {
 protected:
  btScalar solveGroupCacheFriendlySetup(btCollisionObject** bodies, int bodyCount, btPersistentManifold** manifolds,
                                        int manifoldCount, btTypedConstraint** constraints, int constraintCount,
                                        const btContactSolverInfo& info, btIDebugDraw* draw) override;
  btScalar solveSingleIteration(int iteration, btCollisionObject** bodies, int bodyCount,
                                btPersistentManifold** manifolds, int manifoldCount, btTypedConstraint** constraints,
                                int constraintCount, const btContactSolverInfo& info, btIDebugDraw* draw) override;

 private:
  float Solve(const btSolverConstraint& row);
  float SolveFriction(btConstraintArray& rows, int index, float mostPressure);
};

}  // namespace engine
