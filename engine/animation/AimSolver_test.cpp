#include "engine/animation/AimSolver.h"

#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

class AimSolverTest : public testing::Test {
 protected:
  AimSolverTest() : solver(scene.Add<AimSolver>("Hip")) {
    Ref<SceneObject> last = solver.Object();
    for (const float share : {0.25f, 0.35f, 0.5f, 1.0f}) {
      last = SceneObject::Create("Bone", last);
      last->SetLocalPosition({0, 0.2f, 0});
      solver.bones.push_back({last, share});
    }
    solver.pointer = last;
  }

  float AngleTo(Vec3 target) const { return Angle(solver.pointer->Forward(), target - solver.pointer->Position()); }

  TestScene scene;
  AimSolver& solver;
};

TEST_F(AimSolverTest, LooksAtItsTarget) {
  Random random(1);
  for (int i = 0; i < 200; ++i) {
    for (const AimSolver::Bone& bone : solver.bones) bone.bone->SetLocalRotation(Quat(1, 0, 0, 0));
    const Vec3 target = FromEuler({random.Between(-45, 45), random.Between(-45, 45), 0}) * Vec3(0, 0, 10);
    solver.SetTarget(target);
    scene.Frames();
    ASSERT_LT(AngleTo(target), 0.3f);
    ASSERT_LT(Angle(solver.bones[0].bone->Forward(), {0, 0, 1}), 20) << "nobody bends at the hip only";
  }
}

TEST_F(AimSolverTest, LooksAheadUntilItIsToldWhere) {
  solver.Object().SetRotation(FromEuler({0, 90, 0}));
  scene.Frames();
  EXPECT_LT(AngleTo({10, 0, 0}), 5);
}

TEST_F(AimSolverTest, WhatIsHeldPointsThereToo) {
  SceneObject& gun = SceneObject::Create("Gun", solver.Object());
  gun.SetLocalRotation(FromEuler({10, 30, 0}));
  solver.held = gun;
  solver.heldBones = {{gun, 1}};
  const Vec3 target(-2, 1, 10);
  solver.SetTarget(target);
  scene.Frames();
  EXPECT_LT(Angle(gun.Forward(), target - gun.Position()), 0.1f);
}

TEST_F(AimSolverTest, TurnsAsFarAsItsWeight) {
  const Vec3 target = FromEuler({0, 40, 0}) * Vec3(0, 0, 1000);
  solver.SetTarget(target);
  solver.weight = 0;
  scene.Frames();
  EXPECT_NEAR(AngleTo(target), 40, 0.1f);
  solver.weight = 0.5f;
  scene.Frames();
  EXPECT_NEAR(AngleTo(target), 20, 0.1f);
}

}  // namespace
}  // namespace engine
