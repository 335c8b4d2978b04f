#include "engine/animation/AimSolver.h"
#include "game/presentation/AimIKController.h"
#include "game/presentation/BoneAnimationBlocker.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/TestPerson.h"

namespace game {
namespace {

// A character that looks along +z at first. Its head reaches 60 degrees to each side.
struct Looking : SkinTest {
  SceneObject& person = SceneObject::Copy(*Resources::Load<SceneObject>("People/Character"));
  Ref<IKAimController> aim = person.FindInChildren<IKAimController>();
  Vec3 At(float degrees) const { return aim->LookTransform()->Position() + FromEuler({0, degrees, 0}) * Vec3(0, 0, 5); }
  float Sideways() const { return DeltaAngle(0, aim->LookDirection().x); }
};

TEST_F(Looking, GoesWithTheBodyUntilThereIsATarget) {
  person.SetRotation(AngleAxis(90, {0, 1, 0}));
  scene.Frames(3);
  EXPECT_NEAR(Sideways(), 90, 1);
}

TEST_F(Looking, StaysWithinReach) {
  aim->SetTarget(At(40));
  EXPECT_NEAR(Sideways(), 40, 0.5);
  for (const float up : {20.0f, -20.0f}) {
    aim->Rotate(0, up);
    EXPECT_NEAR(aim->LookDirection().y, up, 0.5);
  }
  aim->SetTarget(At(120));
  EXPECT_GT(Sideways(), 40);
  EXPECT_LE(Sideways(), 60.5f);
  aim->Locked = true;
  aim->SetTarget(At(0));
  EXPECT_GT(Sideways(), 40);
}

TEST_F(Looking, TurnsAtItsPaceAndTellsWhenItIsThere) {
  int arrived = 0;
  aim->SetTargetSmooth(At(40), 2, [&] { ++arrived; });
  scene.Run(0.25);
  EXPECT_GT(Sideways(), 15);
  EXPECT_LT(Sideways(), 25);
  EXPECT_EQ(arrived, 0);
  scene.Run(0.3);
  EXPECT_NEAR(Sideways(), 40, 0.5);
  EXPECT_EQ(arrived, 1);
}

TEST_F(Looking, TheBodyFollowsWhereTheHeadCantReach) {
  for (int i = 0; i < 120; ++i) {
    aim->RotateBodySmooth(50, 0, 1);
    scene.Frames();
  }
  EXPECT_NEAR(ToEuler(person.Rotation()).y, 0, 0.5);
  for (int i = 0; i < 120; ++i) {
    aim->RotateBodySmooth(100, 0, 1);
    scene.Frames();
  }
  EXPECT_NEAR(ToEuler(person.Rotation()).y, 40, 2);
  aim->CenterBodySmooth(2);
  scene.Run(2);
  EXPECT_NEAR(ToEuler(person.Rotation()).y, 100, 9);
}

TEST_F(Looking, TheBodyComesToRestHoweverSteepTheLook) {
  for (const float up : {-70.0f, -40.0f, 70.0f}) {
    for (const float aside : {30.0f, 70.0f, 150.0f}) {
      person.SetRotation(Quat(1, 0, 0, 0));
      aim->RotateBodySmooth(aside, up, 0);
      aim->CenterBodySmooth(5);
      scene.Run(1);
      EXPECT_NEAR(ToEuler(person.Rotation()).y, aside, 12) << up;
    }
  }
}

TEST_F(Looking, ComesToRestWhereItIsTold) {
  int arrived = 0;
  aim->SetSmoothTarget(
      At(50), 4, [&] { ++arrived; }, 2);
  scene.Run(3);
  EXPECT_NEAR(Sideways(), 50, 1);
  EXPECT_NEAR(ToEuler(person.Rotation()).y, 50, 9) << "with the body";
  aim->RotateSmoothBody(150, 0, 2, [&] { ++arrived; });
  scene.Run(2);
  EXPECT_NEAR(ToEuler(person.Rotation()).y, 150, 9);
  aim->LookForwardSmooth(4, [&] { ++arrived; });
  scene.Run(1);
  EXPECT_NEAR(Sideways(), ToEuler(person.Rotation()).y, 1);
  EXPECT_EQ(arrived, 3);
}

TEST_F(Looking, FadesInAndOut) {
  AimSolver& solver = *aim->Object().Find<AimSolver>();
  auto& fading = aim->Object().Add<AimIKController>();
  fading.Fade(0, 2);
  scene.Run(0.25);
  EXPECT_NEAR(solver.weight, 0.5f, 0.05f);
  scene.Run(0.5);
  EXPECT_EQ(solver.weight, 0);
  fading.Fade(1, 2);
  scene.Run(1);
  EXPECT_EQ(solver.weight, 1);
  aim->SetWeightSmooth(0, /*centerBody=*/false, 1);
  scene.Run(0.1);
  aim->SetWeightSmooth(1, /*centerBody=*/false, 1);
  scene.Run(0.5);
  EXPECT_EQ(solver.weight, 1) << "what was wished last";
}

TEST_F(Looking, HeldBonesStayAsTheyWere) {
  auto& blocker = person.Add<BoneAnimationBlocker>();
  const Ref<SceneObject> head = aim->LookTransform()->Parent();
  blocker.targetBones = {nullptr, head};
  blocker.weight = 1;
  scene.Frames(2);
  const Quat before = head->LocalRotation();
  aim->SetTarget(At(50));
  scene.Frames(2);
  EXPECT_EQ(head->LocalRotation(), before);
  blocker.weight = 0;
  scene.Frames(2);
  EXPECT_NE(head->LocalRotation(), before);
}

}  // namespace
}  // namespace game
