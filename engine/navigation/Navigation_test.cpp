#include "engine/navigation/Navigation.h"

#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

class NavigationTest : public testing::Test {
 protected:
  TestScene scene;

  BoxCollider& Box(Vec3 from, Vec3 to) {
    auto& box = scene.Add<BoxCollider>();
    box.size = to - from;
    box.Object().SetPosition((from + to) * 0.5f);
    return box;
  }
  // Two rooms joined by a door at x = 4; an island that nobody reaches.
  void BuildRooms() {
    Box({-10, -1, -10}, {10, 0, 10});
    Box({-10, 0, -0.5f}, {3, 3, 0.5f});
    Box({5, 0, -0.5f}, {10, 3, 0.5f});
    Box({20, -1, -5}, {30, 0, 5});
  }
  NavAgent& Agent(Vec3 feet) {
    auto& agent = scene.Add<NavAgent>("Agent");
    agent.baseOffset = 0.8f;
    agent.Object().SetPosition(feet + Vec3(0, 0.8f, 0));
    return agent;
  }
};

TEST_F(NavigationTest, PlansRoundWallsAndAsFarAsTheGroundGoes) {
  BuildRooms();
  const NavPath path = NavMesh::Current().Plan({-5, 0, -5}, {-5, 0, 5});
  EXPECT_FALSE(path.partial);
  ASSERT_GE(path.corners.size(), 4u);
  float length = 0;
  for (std::size_t i = 1; i < path.corners.size(); ++i) length += glm::distance(path.corners[i - 1], path.corners[i]);
  EXPECT_NEAR(length, 2 * std::hypot(8.4, 4.1) + 1.8, 0.7);
  EXPECT_NEAR(NavMesh::Current().Walk({-5, 0, -5}, {-5, 0, 5})->z, -0.9f, 0.3f) << "straight on there is the wall";

  const NavPath island = NavMesh::Current().Plan({-5, 0, 5}, {25, 0, 0});
  EXPECT_TRUE(island.partial);
  EXPECT_NEAR(island.corners.back().x, 9.5f, 0.3f);
  EXPECT_TRUE(NavMesh::Current().Plan({-5, 0, 5}, {60, 0, 0}).corners.empty());
  EXPECT_TRUE(NavMesh::Current().Plan({-5, NAN, 5}, {0, 0, 0}).corners.empty());
  EXPECT_FALSE(NavMesh::Current().Nearest({60, 0, 0}));
  EXPECT_NEAR(NavMesh::Current().Nearest({0, 1, 5})->y, 0, 0.1f);
  for (const Vec3 place : NavMesh::Current().Vertices()) EXPECT_TRUE(NavMesh::Current().Nearest(place, 0.5f));
  EXPECT_TRUE(NavMesh({}, {}).Vertices().empty());
}

TEST_F(NavigationTest, GoesWhereAPersonCouldGo) {
  TestScene::Put("Engine/Physics.asset", R"({"PhysicsSettings": {"walkable": ["Default"]}})");
  Box({-10, -1, -10}, {10, 0, 10});
  Box({0, 0, -10}, {1, 3, 10}).trigger = true;  // triggers stop nobody
  Box({1, 0, -10}, {2, 3, 10}).Object().layer = 1;
  Box({-3, 0, -10}, {-2, 3, 10}).Object().Add<Body>();  // it moves, so it is no part of the ground
  Box({3, 0, -2}, {5, 0.25f, 2});
  Box({7, 0, -2}, {9, 1, 2});
  Box({-9, -0.2f, 1}, {-6, 0, 9}).Object().SetRotation(FromEuler({-25, 0, 0}));
  Box({-9, 1.5f, -9}, {-6, 1.7f, -6});
  const Vec3 start(-5, 0, 0);
  EXPECT_FALSE(NavMesh::Current().Plan(start, {4, 0.25f, 0}).partial) << "up a step";
  EXPECT_TRUE(NavMesh::Current().Plan(start, {8, 1, 0}).partial) << "but not onto a table";
  EXPECT_GT(NavMesh::Current().Plan(start, {-7.5f, 1.2f, 7.5f}).corners.back().y, 0.9f) << "up a ramp";
  EXPECT_FALSE(NavMesh::Current().Nearest({-7.5f, 0, -7.5f}, 1)) << "not where one would have to stoop";
  EXPECT_FALSE(NavMesh::Current().Plan(start, {5, 1, 5}).corners.empty()) << "also to somebody who jumps";
}

TEST_F(NavigationTest, EachSceneHasItsOwnWays) {
  BuildRooms();
  EXPECT_FALSE(NavMesh::Current().Plan({-5, 0, -5}, {-5, 0, 5}).partial);
  Box({3, 0, -0.5f}, {5, 3, 0.5f});
  TestScene::Put("Scenes/Next.scene", "[]");
  Scenes::Load("Next", LoadMode::Additive);
  scene.Frames(2);
  EXPECT_TRUE(NavMesh::Current().Plan({-5, 0, -5}, {-5, 0, 5}).partial) << "the door is shut now";
}

TEST_F(NavigationTest, AgentsArrive) {
  BuildRooms();
  NavAgent& agent = Agent({-5, 0, -5});
  EXPECT_EQ(agent.RemainingDistance(), 0);
  EXPECT_TRUE(agent.SetDestination({-5, 0, 5}));
  EXPECT_GT(agent.RemainingDistance(), 19);
  EXPECT_LT(glm::distance(agent.PointAhead(5), {-0.5f, 0.8f, -2.8f}), 0.5f);
  scene.Frames(3);
  EXPECT_LT(Angle(agent.Object().Forward(), {0, 0, 1}), 30) << "nobody whirls round";
  EXPECT_LT(glm::length(agent.Velocity()), 2) << "or starts at full speed";
  scene.Run(2);
  EXPECT_LT(Angle(agent.Object().Forward(), agent.Velocity()), 10) << "it looks where it walks";
  EXPECT_TRUE(scene.RunUntil([&] { return agent.RemainingDistance() < 0.01f; }, 4.5));
  scene.Frames(5);
  EXPECT_LT(glm::distance(agent.Object().Position(), {-5, 0.8f, 5}), 0.15f);
  EXPECT_EQ(agent.Velocity(), Vec3(0));
  EXPECT_TRUE(agent.SetDestination({-5, 0, -5}));
  EXPECT_GT(agent.RemainingDistance(), 19) << "back by the same door";
  agent.ResetPath();

  const Quat rotation = agent.Object().Rotation();
  scene.Frames(5);
  EXPECT_EQ(agent.Object().Rotation(), rotation);
  EXPECT_FALSE(agent.SetDestination({60, 0, 0}));
  EXPECT_EQ(agent.RemainingDistance(), 0);
  EXPECT_FALSE(agent.SetDestination({NAN, 0, 0}));
  EXPECT_EQ(scene.Log(), "Error: NavAgent on Agent: a destination that isn't finite\n");
}

TEST_F(NavigationTest, WhoeverIsPushedAsideFindsHisWayAgain) {
  BuildRooms();
  NavAgent& agent = Agent({-5, 0, -5});
  agent.SetDestination({-5, 0, 5});
  ASSERT_TRUE(scene.RunUntil([&] { return agent.RemainingDistance() < 4; }, 6)) << "through the door";
  agent.Object().SetPosition({-5, 0.8f, -5});
  EXPECT_TRUE(scene.RunUntil([&] { return agent.Object().Position().z > 4.8f; }, 8)) << "behind the wall again";
}

TEST_F(NavigationTest, ChasersGetGoing) {
  BuildRooms();
  NavAgent& agent = Agent({-5, 0, -5});
  const auto chase = [&] {
    agent.ResetPath();
    agent.SetDestination({-5, 0, 5});
    return agent.RemainingDistance() < 1;
  };
  EXPECT_TRUE(scene.RunUntil(chase, 6.5));
  EXPECT_NEAR(glm::length(agent.Velocity()), 3.5f, 0.1f);
  agent.Enable(false);
  EXPECT_EQ(agent.RemainingDistance(), 0);
  agent.Enable(true);
  const Vec3 place = agent.Object().Position();
  scene.Frames(5);
  EXPECT_EQ(agent.Object().Position(), place);
  agent.stoppingDistance = 2;
  agent.turns = false;
  const Quat view = agent.Object().Rotation();
  agent.SetDestination({-5, 0, -5});
  scene.Run(7);
  EXPECT_EQ(agent.Object().Rotation(), view) << "who looks elsewhere goes on doing so";
  EXPECT_NEAR(agent.RemainingDistance(), 2, 0.1f);
}

}  // namespace
}  // namespace engine
