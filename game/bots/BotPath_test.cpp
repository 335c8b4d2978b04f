#include "game/bots/BotPath.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

// A root with two children: the first ends near the start, the second far from it.
constexpr const char* Fork = R"({"branches": [
  {"info": {"id": 0, "idParent": -1, "idBranches": [1, 2]}, "respawnPoint": {"x": 5, "y": 1, "z": 0},
   "points": [{"x": 0}, {"x": 1}]},
  {"info": {"id": 1, "idParent": 0, "idBranches": []}, "points": [{"x": 2}, {"x": 4}]},
  {"info": {"id": 2, "idParent": 0, "idBranches": []}, "points": [{"x": 20}]}]})";

struct Paths : testing::Test {
  TestScene scene;
};

TEST_F(Paths, GoOnForEver) {
  PathWalk walk(*BotPath::FromJson(Fork));
  std::set<std::string> ways;
  for (int i = 0; i < 200; ++i) {
    const int from = walk.BranchId();
    EXPECT_TRUE(walk.Point());
    walk.Advance();
    if (walk.Index() == 0) ways.insert(std::to_string(from) + std::to_string(walk.BranchId()));
  }
  EXPECT_EQ(ways, (std::set<std::string>{"01", "02", "10", "20", "21"}));
}

TEST_F(Paths, AnEmptyBranchLeadsBackToTheStart) {
  PathWalk walk(*BotPath::FromJson(R"({"branches": [{"info": {"id": 0, "idBranches": [1]}, "points": [{"x": 1}]},
                                                    {"info": {"id": 1, "idParent": 0}}]})"));
  walk.Advance();
  EXPECT_FALSE(walk.Point());
  walk.Advance();
  EXPECT_EQ(walk.Point(), Vec3(1, 0, 0));
}

TEST_F(Paths, ThatNobodyCanWalkAreNone) {
  for (const char* text : {"", "{}", R"({"branches": []})", R"({"branches": [{"info": {"id": 1}}]})",
                           R"({"branches": [{"info": {"id": 0, "idBranches": [1]}}]})"}) {
    EXPECT_FALSE(BotPath::FromJson(text)) << text;
  }
}

TEST_F(Paths, FollowTheMasterOnlyWhereTheyLead) {
  PathWalk walk(*BotPath::FromJson(Fork));
  EXPECT_TRUE(walk.SetPlace(1, 1));
  EXPECT_FALSE(walk.SetPlace(-1, 0));
  EXPECT_FALSE(walk.SetPlace(3, 0));
  EXPECT_EQ(walk.Point(), Vec3(4, 0, 0));
}

}  // namespace
}  // namespace game
