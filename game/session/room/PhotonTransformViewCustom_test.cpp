/*
 * Checks how one copy of a character follows the states that another writes. Each test makes two
 * instances of the same prefab in one scene, writes a state from the first and reads it into the
 * second at once, so the order and timing of states are wholly in the test's hands. The first two
 * states put the copy straight in place, which is why most tests begin with two sends, and later
 * ones are goals that it nears as frames run. Some tests hand-write the single false that stands
 * for a sender who has switched syncing off.
 */
#include "game/session/room/PhotonTransformViewCustom.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "tests/TestPlayer.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

// What the owner's copy says, and a copy elsewhere that hears it.
struct TransformView : testing::Test {
  TransformView() {
    ControllersManager::Init();
    owner = Make();
    copy = Make();
  }
  static Ref<PhotonTransformViewCustom> Make() {
    return SceneObject::Copy(*Resources::Load<SceneObject>("Walker")).Find<PhotonTransformViewCustom>();
  }
  // Reads back just what was written. The check that no byte is left over fails if WriteState and
  // ReadState stop agreeing on the fields or their order.
  void Send(Vec3 position) {
    owner->Object().SetPosition(position);
    ByteWriter state;
    owner->WriteState(state);
    ByteReader reader(state.Written());
    copy->ReadState(reader);
    EXPECT_TRUE(reader.Ok());
    EXPECT_EQ(reader.Left(), 0u);
  }
  float X() const { return copy->Object().Position().x; }

  // Members are built in the order of their declaration, so the prefab exists before the scene is
  // made and before the constructor's body loads it. The head angle is switched on here because by
  // default it isn't sent.
  struct Files {
    Files() {
      TestScene::Put("Walker.prefab",
                     R"({"components": {"NetObject": {}, "TestPlayer": {}, "PlayerStateController": {},
                                        "PhotonTransformViewCustom": {"_syncHeadAngle": true}}})");
    }
  } files;
  TestScene scene;
  Ref<PhotonTransformViewCustom> owner, copy;
};

TEST_F(TransformView, PlacesACopyThenLetsItGlide) {
  owner->VerticalLookAngle = -12.34f;
  owner->Object().SetRotation(AngleAxis(90, {0, 1, 0}));
  Send({5, 0, 0}), Send({10, 0, 0});
  EXPECT_EQ(X(), 10);
  // The look angle travels with one decimal, so -12.34 arrives as -12.3.
  EXPECT_FLOAT_EQ(copy->VerticalLookAngle, -12.3f);
  EXPECT_NEAR(copy->HorizontalLookAngle, 90, 1e-3);

  // Chosen to show the loss on the way: 0.9995 arrives as 0.999, cut off and not rounded up to 1.
  owner->Object().Find<TestPlayer>()->SetTargetSpeedStraight(0.9995f);
  owner->Object().Find<TestPlayer>()->SetTargetSpeedSide(-0.5f);
  owner->VerticalLookAngle = 20;
  owner->HorizontalHeadAngle = 30;
  owner->Object().SetRotation(AngleAxis(40, {0, 1, 0}));
  Send({13, 2, 0});
  // Reading a state only stores the goal; the copy moves in the frames that follow.
  EXPECT_EQ(X(), 10);
  scene.Frames();
  // One frame covers 3 m left * speed 3 * 1/60 s = 0.15 m, so the copy stands at about 10.15.
  EXPECT_NEAR(X(), 10 + 3 * 3 / 60.0f, 0.01);
  scene.Run(5);
  EXPECT_NEAR(X(), 13, 0.01) << "with nothing new it stays there";
  EXPECT_NEAR(copy->Object().Position().y, 2, 0.01);
  EXPECT_NEAR(copy->Object().Find<TestPlayer>()->TargetSpeedStraight(), 0.999f, 1e-4);
  EXPECT_NEAR(copy->Object().Find<TestPlayer>()->TargetSpeedSide(), -0.5f, 1e-3);
  EXPECT_NEAR(copy->VerticalLookAngle, 20, 0.1f);
  EXPECT_NEAR(copy->HorizontalLookAngle, 40, 0.1f);
  EXPECT_NEAR(copy->HorizontalHeadAngle, 30, 0.1f);
  owner->Object().Find<TestPlayer>()->heightOffset = 0.5f;
  // From 13 to 40 is a jump of 27 m, which is applied at once. The owner stands at height 0, so
  // the 0.5 on the copy comes from the height offset alone.
  Send({40, 0, 0});
  EXPECT_EQ(X(), 40) << "nobody walks that far";
  EXPECT_EQ(copy->Object().Position().y, 0.5f) << "who slides isn't seen in the ground";
}

TEST_F(TransformView, TurnsTheShortWay) {
  for (const float angle : {350.0f, 350.0f, 10.0f}) {
    owner->Object().SetRotation(AngleAxis(angle, {0, 1, 0}));
    Send(Vec3(0));
  }
  // Measured from 0, so that 350 reads as -10. The short way to 10 stays within 11 degrees in each
  // frame, while the long way would pass 180.
  const auto angle = [&] { return DeltaAngle(0, copy->HorizontalLookAngle); };
  for (int frame = 0; frame < 120; ++frame, scene.Frames()) EXPECT_LT(std::abs(angle()), 11);
  EXPECT_NEAR(angle(), 10, 1);
}

TEST_F(TransformView, GoesFromStateToState) {
  Send(Vec3(0)), Send(Vec3(0));
  // Both states arrive before a frame runs, so they queue up. With 3/60 of the way covered in each
  // frame, about 4 * 0.95^10 = 2.4 m to the first are left after ten, still more than the 2 m that
  // count as reached.
  for (const float z : {0.0f, 10.0f}) Send({4, 0, z});
  scene.Frames(10);
  EXPECT_LT(copy->Object().Position().z, 0.1f) << "the first isn't reached yet";
  scene.Run(4);
  EXPECT_NEAR(copy->Object().Position().z, 10, 0.1f);
}

TEST_F(TransformView, CatchesUpWithARunnerAfterASecondOfSilence) {
  constexpr float Way = 0.5f;  // metres from state to state
  constexpr int HeldUp = 10, All = 40;
  Send(Vec3(0)), Send(Vec3(0));
  for (int state = 1; state <= All; ++state) {
    Send({Way * static_cast<float>(state), 0, 0});
    // The first ten states come in one burst, like those held up for a second. From then on one
    // comes every 0.1 s, which makes a runner of 5 m/s.
    if (state >= HeldUp) scene.Run(0.1);
  }
  EXPECT_NEAR(X(), Way * All, 1.5f);
  scene.Run(2);
  // Going on for 0.25 s at 5 m/s adds 1.25 m at most, within the tolerance of 1.5 m.
  EXPECT_NEAR(X(), Way * All, 1.5f) << "nobody runs on for ever of whom one hears no more";
}

TEST_F(TransformView, WhatWasOnesOwnStaysWhereItIs) {
  // The last state leaves a goal at 10 that the copy hasn't reached. It must be forgotten while
  // this client controls the copy, or it would pull the copy away from 4 afterwards.
  Send(Vec3(0)), Send(Vec3(0)), Send({10, 0, 0});
  TestRoom room(scene);  // this client is the master, and so controls the copy
  copy->Object().SetPosition({4, 0, 0});
  scene.Frames();
  Room::Current().SetMaster(*Room::Current().Player(Actor{2}));
  scene.Run(1);
  EXPECT_FALSE(copy->Object().Find<NetObject>()->IsMine());
  EXPECT_EQ(X(), 4) << "it has no way from before";
}

TEST_F(TransformView, WhoLiesDeadWhenOneComesIsSeenOnlyWhenHeIsBack) {
  ByteWriter off;
  off.Put(false);
  ByteReader reader(off.Written());
  copy->ReadState(reader);
  scene.Frames();
  EXPECT_LT(copy->Object().Position().y, -1000);
  // The copy was hidden far below the ground, so this state has to place it directly; gliding
  // would show it rising from there.
  Send({4, 0, 0});
  EXPECT_EQ(X(), 4);
  EXPECT_EQ(copy->Object().Position().y, 0);
}

TEST_F(TransformView, OnlyItsOwnerSwitchesItOff) {
  copy->SetSyncEnabled(false);
  EXPECT_EQ(scene.Log(), "Error: No authority to change syncronization state\n");
  Send(Vec3(0)), Send(Vec3(0)), Send({4, 0, 0});
  scene.Frames();
  const float before = X();
  // The same message that hides a copy not yet placed only halts one that is already on its way.
  ByteWriter off;
  off.Put(false);
  ByteReader reader(off.Written());
  copy->ReadState(reader);
  scene.Run(1);
  EXPECT_EQ(X(), before);
}

}  // namespace
}  // namespace game
