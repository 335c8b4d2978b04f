#pragma once
#include <vector>

#include "engine/physics/bodies/Lanes.h"

namespace engine {

// Holds limbs by their joints: at the trunk, in one point, and between their limits. Bullet can do more with joints, and
// takes much longer.
class JointSolver {
 public:
  using Bodies = btAlignedObjectArray<btSolverBody>;
  // A joint's bodies A and B, as places in `Bodies`.
  struct Pair {
    int trunk, limb;
  };

  // In each step: all joints as they are now, then what they do to the speeds, many times.
  void Clear();
  void Add(btGeneric6DofSpring2Constraint& joint, Pair pair, const Bodies& bodies, float seconds);
  void Solve(Bodies& bodies);

 private:
  struct Matrix {
    explicit Matrix(const btMatrix3x3& m) : x(Read(m.getColumn(0))), y(Read(m.getColumn(1))), z(Read(m.getColumn(2))) {}
    Lanes operator*(Lanes v) const { return x * v[0] + y * v[1] + z * v[2]; }
    Lanes x, y, z;  // columns
  };
  struct Pull {  // on the limb, against the trunk, in the joint's point
    Pair pair;
    Lanes speed;                 // wanted
    Matrix hardness;             // makes it an impulse
    Lanes trunkArm, limbArm;     // from the centres to the point
    Matrix trunkTurn, limbTurn;  // by an impulse there
  };
  struct Turn {  // of the limb, against the trunk
    Pair pair;
    Lanes axis;
    float speed, hardness;
    float least, most, impulse = 0;
    Lanes trunkTurn, limbTurn;  // by an impulse of 1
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
