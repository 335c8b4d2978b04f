#include "game/bots/recording/PathRecording.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

std::string Tell(const PathRecording& recording) {
  std::string told;
  for (const Branch& branch : recording.Branches()) {
    told += recording.Label(branch.info.id) + ":" + std::to_string(branch.points.size()) + " ";
  }
  return told;
}

TEST(PathRecording, GrowsWhereOneGoes) {
  const TestScene scene;
  PathRecording recording({5, 1, 0});
  EXPECT_FALSE(recording.AddBranch());
  for (int i = 0; i < 3; ++i) recording.AddPoint({float(i), 0, 0});
  EXPECT_TRUE(recording.AddBranch());
  EXPECT_FALSE(recording.AddBranch());
  for (int i = 0; i < 2; ++i) recording.AddPoint({3, 0, float(i)});
  recording.Select(0);
  EXPECT_EQ(recording.End(0), Vec3(2, 0, 0));
  recording.AddPoint({4, 0, 0});
  recording.AddBranch();
  EXPECT_EQ(Tell(recording), "Root:3 1:2 2:1 2.1:0 ");
  const auto path = BotPath::FromJson(recording.ToJson());
  ASSERT_TRUE(path);
  EXPECT_EQ(path->Start(), Vec3(5, 1, 0));
  EXPECT_EQ(path->branches[0].info.idBranches, (std::vector{1, 2}));
}

}  // namespace
}  // namespace game
