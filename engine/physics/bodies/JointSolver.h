#pragma once
#include <vector>

#include "engine/physics/bodies/Lanes.h"

namespace engine {

// Holds each limb to its trunk: in one point, and between the joint's limits. Bullet can do more with joints, but takes
// much longer.
class JointSolver {
 public:
  using Bodies = btAlignedObjectArray<btSolverBody>;
  // A joint's bodies A and B, by their places in `Bodies`.
  struct Pair {
    int trunk, limb;
  };

  // In each step call Clear, then Add for every joint, then Solve many times: it changes the bodies' speeds a little
  // each time.
  void Clear();
  void Add(btGeneric6DofSpring2Constraint& joint, Pair pair, const Bodies& bodies, float seconds);
  void Solve(Bodies& bodies);

 private:
  struct Matrix {
    explicit Matrix(const btMatrix3x3& m) : x(Read(m.getColumn(0))), y(Read(m.getColumn(1))), z(Read(m.getColumn(2))) {}
    Lanes operator*(Lanes v) const { return x * v[0] + y * v[1] + z * v[2]; }
    Lanes x, y, z;  // columns
  };
  struct Pull {  // keeps trunk and limb together in the joint's point
    Pair pair;
    Lanes speed;                 // wanted change of the limb's speed against the trunk
    Matrix hardness;             // turns a missing speed into an impulse
    Lanes trunkArm, limbArm;     // from the centres to the point
    Matrix trunkTurn, limbTurn;  // how an impulse in the point turns trunk and limb
  };
  struct Turn {  // brakes the limb's turn against the trunk, or brings it back to its limit
    Pair pair;
    Lanes axis;
    float speed, hardness;
    float least, most, impulse = 0;
    Lanes trunkTurn, limbTurn;  // how an impulse of 1 turns trunk and limb
  };
  struct Wish {
    btVector3 axis;
    float speed, least, most;
  };
  void AddPull(const btGeneric6DofSpring2Constraint& joint, Pair pair, const Bodies& bodies, float seconds);
  void AddTurn(const btGeneric6DofSpring2Constraint& joint, Pair pair, const Wish& wish);
  static void Solve(const Pull& pull, btSolverBody& trunk, btSolverBody& limb);
  static void Solve(Turn& turn, btSolverBody& trunk, btSolverBody& limb);

  std::vector<Pull> m_pulls;
  std::vector<Turn> m_turns;
};

}  // namespace engine
