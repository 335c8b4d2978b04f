#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "game/startup/ILoadingTask.h"

namespace game {
namespace {

struct Step final : ILoadingTask {
  explicit Step(int weight) : ILoadingTask(weight, "") {}
  void Start() override {}
  float Progress() const override { return progress; }
  float progress = -1;
};

TEST(LoadingQueue, TellsHowMuchIsLeft) {
  TestScene scene;
  Step first(1), second(10), third(100);
  LoadingQueue queue(2);
  int done = 0;
  queue.TaskDone += [&done] { ++done; };
  for (Step* step : {&first, &second, &third}) queue.Add(*step);
  queue.Start();
  EXPECT_EQ(queue.WeightRunning(), 11);
  EXPECT_EQ(queue.WeightQueued(), 100);
  EXPECT_EQ(queue.ProgressCurrentTasks(), -1) << "nobody knows";
  second.progress = 0.5f;
  EXPECT_EQ(queue.ProgressCurrentTasks(), 0.5f);
  first.Complete.Raise(first);
  second.Error.Raise(second);
  EXPECT_EQ(queue.Weight(), 100);
  EXPECT_EQ(done, 1) << "what fails isn't done";
}

}  // namespace
}  // namespace game
