#include "engine/physics/CharacterController.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

class WalkTest : public testing::Test {
 protected:
  TestScene scene;
  CharacterController& walker = scene.Add<CharacterController>("Walker");
  std::ostringstream story;

  void Box(Vec3 top, Vec3 size, float slope = 0) {  // `top`: the middle of the upper side
    auto& box = scene.Add<BoxCollider>();
    box.size = size;
    box.center = {0, -size.y / 2, 0};
    box.Object().SetPosition(top);
    box.Object().SetRotation(FromEuler({-slope, 0, 0}));
  }
  void Put(Vec3 feet) { walker.Object().SetPosition(feet + Vec3(0, 0.9f, 0)); }

  // Writes where the feet are, in millimetres, and what was in the way.
  void Tell(std::string what) {
    const Vec3 feet = walker.Object().Position() - Vec3(0, 0.9f, 0);
    const Blocked blocked = walker.LastMove();
    story << what << ":";
    for (int axis = 0; axis < 3; ++axis) story << " " << std::lround(feet[axis] * 1000);
    story << (blocked.sides ? " sides" : "") << (blocked.above ? " above" : "") << (blocked.below ? " below" : "")
          << "\n";
  }
  // Moves the walker, then calls Tell; adds "slowed down" if in any frame it got less far than it wanted.
  void Walk(std::string what, Vec3 velocity, float seconds) {
    const Vec3 ahead = glm::normalize(Vec3(velocity.x, 0, velocity.z));
    bool isSlowed = false;
    for (int i = 0; i < std::lround(seconds * 60); ++i) {
      const Vec3 from = walker.Object().Position();
      walker.Move(velocity / 60.0f);
      isSlowed |= glm::dot(walker.Object().Position() - from - velocity / 60.0f, ahead) < -1e-4f;
    }
    Tell(what + (isSlowed ? ", slowed down" : ""));
  }
};

TEST_F(WalkTest, TellsOneWalk) {
  scene.Frames();
  for (int i = -3; i < 12; ++i) Box({0, 0, i}, {6, 1, 1});
  for (int i = 0; i < 8; ++i) Box({0, 0.25f * (i + 1), 12 + i * 0.3f}, {2, 1, 0.9f});
  Put({0.1f, 200, 0});
  walker.Move({0, -300, 0});
  Tell("200 m down");
  Walk("over seams", {0, -2, 5}, 2);
  Walk("up stairs", {0, -2, 4}, 1);
  Walk("down again", {0, -5, -4}, 1);

  Box({50, 0, 0}, {9, 1, 20});
  Box({50, 0, 5}, {2, 0.5f, 20}, 40);
  Box({53, 0, 5}, {2, 0.5f, 20}, 50);
  Put({50, 0, 0});
  Walk("up a ramp", {0, -2, 4}, 2);
  const Vec3 place = walker.Object().Position();
  for (int i = 0; i < 1000; ++i) walker.Move({0, -0.04f, 0});
  EXPECT_EQ(walker.Object().Position(), place);
  EXPECT_EQ(walker.Velocity(), Vec3(0));
  Walk("down the ramp", {0, -4, -4}, 1);
  Put({53, 0, 0});
  Walk("against a slope", {0, -2, 4}, 2);

  Box({100, 0, 0}, {9, 1, 20});
  Box({100, 3, 0}, {9, 1, 20});
  Box({100, 1, 5}, {9, 1, 1});
  Put({100, 0, 0});
  walker.Move({0, 1, 0});
  Tell("under a ceiling");
  walker.Move({0, -1, 0});
  Walk("along a wall", {1, -2, 5}, 2);
  walker.Move({-0.5f, 0, 0});
  Tell("purely sideways");
  Box({150, 0, 5}, {9, 1, 10});
  Put({150, -0.05f, -0.2f});
  walker.Move({0, 0.008f, 0});
  Tell("past an edge in a jump");
  EXPECT_EQ(story.str(),
            "200 m down: 100 0 0 below\n"
            "over seams: 100 0 10000 below\n"
            "up stairs: 100 2000 14000 below\n"
            "down again: 100 0 10000 below\n"
            "up a ramp: 50000 2639 8000 below\n"
            "down the ramp: 50000 0 4000 below\n"
            "against a slope, slowed down: 53000 0 4813 sides below\n"
            "under a ceiling: 100000 200 0 above\n"
            "along a wall, slowed down: 102000 0 4100 sides below\n"
            "purely sideways: 101500 0 4100 below\n"
            "past an edge in a jump: 150000 -42 -200\n");
}

TEST_F(WalkTest, ClimbsNothingHigherThanAStep) {
  scene.Frames();
  Box({0, 0, 0}, {30, 1, 30});
  for (const auto& [height, ahead] : {std::pair(0.25f, 1.0f), {0.4f, -1.0f}}) {
    Box({0, height, 5 * ahead}, {2, 1, 4});
    Put({0, 0, 0});
    Walk("towards it", {0, -2, 5 * ahead}, 1);
    EXPECT_EQ(std::abs(walker.Object().Position().z) > 3, height < 0.3f) << height;
  }
}

TEST_F(WalkTest, NeverSinksIn) {
  scene.Frames();
  auto ball = [&](Vec3 at) { scene.Add<SphereCollider>().Object().SetPosition(at); };
  Box({0, 0, 0}, {30, 2, 30});
  Random random(5);
  for (int i = 0; i < 60; ++i) {
    const Vec3 at{random.Between(-8, 8), random.Between(0.1f, 2), random.Between(-8, 8)};
    i % 5
        ? Box(at, {random.Between(0.2f, 3), random.Between(0.1f, 1), random.Between(0.2f, 3)}, random.Between(-60, 60))
        : ball(at);
  }
  Put({0, 10, 0});
  Vec3 way{0};
  float travelled = 0;
  int sunk = 0;
  for (int i = 0; i < 6000; ++i) {
    if (i % 60 == 0) way = Vec3(random.Between(-6, 6), 0, random.Between(-6, 6)) - walker.Object().Position() * 0.5f;
    way.y = i % 150 < 10 ? 5 : walker.IsGrounded() ? -2 : way.y - 0.16f;
    const Vec3 from = walker.Object().Position();
    walker.Move(way / 60.0f);
    travelled += glm::distance(from, walker.Object().Position());
    // Balls that just fit into the walker should overlap nothing but the walker.
    for (float height : {-0.5f, 0.0f, 0.5f})
      sunk += Physics::Overlap(walker.Object().Position() + Vec3(0, height, 0), 0.398f).size() > 1;
  }
  EXPECT_EQ(sunk, 0);
  EXPECT_GT(travelled, 150);
}

TEST_F(WalkTest, GetsOutOfWhereItDoesntFit) {
  scene.Frames();
  Box({0, 0, 0}, {30, 1, 30});
  Box({0, 2.3f, 0}, {4, 1, 4});
  walker.height = 1.2f;
  walker.center = {0, -0.3f, 0};
  Put({0, 0, 0});
  Walk("crouching below a bridge", {0, -2, 1}, 0.5f);
  walker.height = 1.8f;
  walker.center = {0, 0, 0};
  Walk("standing up there", {0, -2, 3}, 1);
  EXPECT_GT(walker.Object().Position().z, 3);
  EXPECT_NEAR(walker.Object().Position().y, 0.9f, 1e-3f);
}

TEST_F(WalkTest, OthersAreInTheWayIfTheirLayersMeet) {
  scene.Frames();
  Box({0, 0, 0}, {30, 1, 30});
  auto& other = scene.Add<CharacterController>("Other");
  other.Object().SetPosition({0, 0.9f, 2});
  other.Object().layer = 1;
  scene.Add<BoxCollider>("Hand").Object().SetParent(walker.Object());
  Put({0, 0, 0});
  Walk("into him", {0, -2, 4}, 1);
  Physics::SetLayersMeet(0, 1, false);
  Walk("through him", {0, -2, 4}, 1);
  walker.Move({NAN, 0, 0});
  walker.radius = 0;
  walker.Move({0, 0, 0.5f});
  walker.Enable(false);
  walker.Move({1, 0, 0});
  Tell("the end");
  EXPECT_EQ(story.str(),
            "into him, slowed down: 0 0 1200 sides below\n"
            "through him: 0 0 5200 below\n"
            "the end: 0 0 5700 below\n");
  EXPECT_EQ(other.Object().Position(), Vec3(0, 0.9f, 2));
  EXPECT_EQ(scene.Log(), "Error: CharacterController on Walker: a move that isn't finite\n");
}

TEST_F(WalkTest, NobodyIsPushedByWhoComesToStandInsideHim) {
  scene.Frames();
  Box({0, 0, 0}, {30, 0.2f, 30});
  auto& other = scene.Add<CharacterController>("Other");
  for (const Vec3 at : {Vec3(0), Vec3(0, 0.6f, 0), Vec3(0, 1.7f, 0), Vec3(0.1f, 1.5f, 0), Vec3(0, -1.5f, 0),
                        Vec3(0, -0.5f, 0.2f), Vec3(0.3f, 0, 0.3f)}) {
    Put({0, 0, 0});
    other.Object().SetPosition(at + Vec3(0, 0.9f, 0));
    for (int i = 0; i < 60; ++i) walker.Move({0, -0.05f, 0});
    EXPECT_LT(glm::distance(walker.Object().Position(), Vec3(0, 0.9f, 0)), 0.01f) << at.x << " " << at.y << " " << at.z;
    Walk("away", {0, -2, -4}, 1);
    EXPECT_LT(walker.Object().Position().z, -3.9f) << at.x << " " << at.y << " " << at.z;
  }
  Put({0, 0, 0});
  other.Object().SetPosition({0, 0.9f, 0.5f});
  Walk("deeper", {0, -2, 4}, 1);
  EXPECT_LT(walker.Object().Position().z, 0.01f);
}

}  // namespace
}  // namespace engine
