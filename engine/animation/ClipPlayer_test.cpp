/*
 * Plays two small clips in a test scene and compares the object's pose with values worked out by
 * hand. Most tests share a fixture whose first entry moves x from 0 to 8 within a second, while
 * the second holds y at 4 and turns once about the y axis. Some let the scene's frames drive the
 * player; others set an entry's time and call Sample themselves.
 */
#include "engine/animation/ClipPlayer.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace engine {
namespace {

class ClipPlayerTest : public testing::Test {
 protected:
  ClipPlayerTest() : player(scene.Add<ClipPlayer>()) {
    TestScene::Put("Gui/open.anim",
                   R"({"length": 1, "channels": [["", "position", [[0, 0, 0, 0], [1, 8, 0, 0]], true]]})");
    TestScene::Put("Gui/close.anim", R"({"length": 1, "channels": [["", "position", [[0, 0, 4, 0]]],
                                                                  ["", "rotation", [[0, 0, 0, 0], [1, 0, 360, 0]], true]]})");
    player.clips = {{.clip = Resources::Load<AnimationClip>("Gui/open")},
                    {.clip = Resources::Load<AnimationClip>("Gui/close")}};
  }

  // Stands before the player, which the constructor gets from it: members are initialized in this
  // order.
  TestScene scene;
  ClipPlayer& player;
};

TEST_F(ClipPlayerTest, PlaysOnceEachTimeAndKeepsTheLastPose) {
  // The second round shows that Play rewinds, as the first leaves the time past 1.
  for (int times = 0; times < 2; ++times) {
    player.Play("open");
    scene.Run(0.5);
    EXPECT_TRUE(player.IsPlaying("open"));
    EXPECT_NEAR(player.Object().LocalPosition().x, 4, 0.1f);
    scene.Run(0.6);
    EXPECT_FALSE(player.IsPlaying("open"));
    EXPECT_EQ(player.Object().LocalPosition(), Vec3(8, 0, 0));
  }
}

TEST_F(ClipPlayerTest, PlaysAsFastAsWanted) {
  player.clips[0].speed = 0.5f;
  player.Play("open");
  scene.Run(1);
  EXPECT_NEAR(player.Object().LocalPosition().x, 4, 0.1f);
}

TEST_F(ClipPlayerTest, ALoopGoesOnUntilAnotherIsPlayed) {
  player.clips[0].clip->loop = true;
  player.Play("open");
  scene.Run(2.5);
  EXPECT_NEAR(player.Object().LocalPosition().x, 4, 0.1f);
  player.Play("close");
  scene.Frames();
  EXPECT_EQ(player.Object().LocalPosition(), Vec3(0, 4, 0));
}

TEST_F(ClipPlayerTest, IsSteppedByHand) {
  player.clips[0].time = 0.25f;
  player.clips[0].enabled = true;
  player.Sample();
  EXPECT_EQ(player.Object().LocalPosition(), Vec3(2, 0, 0));
  player.clips[1].enabled = true;
  player.Sample();
  // Equal weights: x = (2 + 0) / 2, y = (0 + 4) / 2.
  EXPECT_EQ(player.Object().LocalPosition(), Vec3(1, 2, 0));
  player.clips[0].weight = 3;
  player.Sample();
  // Weights 3 and 1: x = (3 * 2 + 0) / 4, y = (0 + 4) / 4.
  EXPECT_EQ(player.Object().LocalPosition(), Vec3(1.5f, 1, 0));
}

TEST_F(ClipPlayerTest, TurnsTheWholeWayRound) {
  player.clips[1].time = 0.5f;
  player.clips[1].enabled = true;
  player.Sample();
  // Half of 360 degrees faces backwards. Mixing the two end rotations, which are equal, would show
  // no turn.
  EXPECT_NEAR(player.Object().Forward().z, -1, 1e-5f);
}

TEST(AnimationClip, RefusesBadChannelsAndPlaysTheRest) {
  TestScene scene;
  // The first channel's key lacks two numbers, and the second's keys run from time 1 back to 0;
  // only the third can move the object.
  TestScene::Put("bad.anim",
                 R"({"length": 1, "channels": [["", "position", [[0, 1]]], ["", "scale", [[1, 1, 1, 1], [0, 1, 1, 1]]],
                                                          ["", "position", [[0, 1, 2, 3]]]]})");
  ClipPlayer& player = scene.Add<ClipPlayer>();
  player.clips = {{.clip = Resources::Load<AnimationClip>("bad"), .enabled = true}};
  player.Sample();
  EXPECT_EQ(player.Object().LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(scene.Log(),
            "Error: bad: channel \"\" position: keys with a wrong count of numbers\n"
            "Error: bad: channel \"\" scale: keys out of order\n");
}

}  // namespace
}  // namespace engine
