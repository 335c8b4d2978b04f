/*
 * Drives the queue with small tasks that write their doings into a shared string, so that one
 * comparison checks both what happened and in which order. A letter means a start, a letter after
 * a minus a stop, and the words come from the queue's own events. Waiting tasks are finished by
 * hand, by raising their events from the test. The others finish or throw inside Start, which
 * makes the queue call itself again before Start has returned.
 */
#include "game/foundation/tools/TaskQueue.h"

#include <gtest/gtest.h>

#include <deque>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

enum class Does { Waits, Completes, Fails, Throws };

struct Work : ITask<Work> {
  Work(char itsName, std::string& to, Does what) : name(itsName), story(to), does(what) {}
  void Start() override {
    story += name;
    if (does == Does::Throws) throw std::runtime_error("no");
    if (does == Does::Completes) Complete.Raise(*this);
    if (does == Does::Fails) Error.Raise(*this);
  }
  void Stop() override { story += std::string("-") + name; }
  char name;
  std::string& story;
  Does does;
};

struct TaskQueueTest : testing::Test {
  TestScene scene;
  std::string story;
  // A deque, because the queue holds pointers to the tasks: growing at the end leaves the earlier
  // ones where they are.
  std::deque<Work> tasks;

  Work& Make(Does what = Does::Waits) { return tasks.emplace_back(static_cast<char>('a' + tasks.size()), story, what); }
  void Follow(TaskQueue<Work>& queue) {
    queue.Complete += [this](Work* task) { story += std::string(" done") + (task ? task->name : '.'); };
    queue.Error += [this](Work& task) { story += std::string(" failed") + task.name; };
  }
};

TEST_F(TaskQueueTest, RunsInOrderAndOneAtATime) {
  // Fewer than one thread counts as one.
  TaskQueue<Work> queue(-3);
  Follow(queue);
  Work &a = Make(), &b = Make(), &c = Make();
  queue.Add(a);
  queue.Start();
  queue.Add(b);
  queue.AddFront(c);
  EXPECT_EQ(story, "a");
  a.Complete.Raise(a);
  // The queue let go of the task at the first report. If the second one counted, b would start
  // beside c.
  a.Complete.Raise(a);
  EXPECT_EQ(story, "ac");
  // With RunAll a failure just frees the place for the next task.
  c.Error.Raise(c);
  b.Complete.Raise(b);
  EXPECT_EQ(story, "acb done.");
  EXPECT_FALSE(queue.IsRunning());
}

TEST_F(TaskQueueTest, WhatEndsARun) {
  struct Case {
    TaskQueueMode mode;
    std::vector<Does> tasks;
    const char* story;
  };
  using enum Does;
  using enum TaskQueueMode;
  // In the third case a waits in one place while b fails in the other and makes room for c. When c
  // completes, a is stopped before the queue reports c, and d never starts. The empty run is done
  // at once.
  const Case cases[] = {
      {RunAll, {}, " done."},
      {RunAll, {Completes, Fails, Throws, Completes}, "abcd done."},
      {StopOnComplete, {Waits, Fails, Completes, Waits}, "abc-a donec"},
      {StopOnError, {Waits, Completes, Fails, Waits}, "abc-a failedc"},
      {StopOnError, {Completes, Throws, Waits}, "ab failedb"},
  };
  for (const Case& test : cases) {
    TaskQueue<Work> queue(2, test.mode);
    Follow(queue);
    story.clear();
    // The queue of the previous case is gone by now, so nothing points to these tasks. The names
    // begin at a again, as they come from the count.
    tasks.clear();
    for (Does what : test.tasks) queue.Add(Make(what));
    queue.Start();
    EXPECT_EQ(story, test.story);
    EXPECT_FALSE(queue.IsRunning());
    // A thrown exception ends up among the scene's errors, and the queue treats the task as
    // failed.
    EXPECT_EQ(scene.Errors() != "", std::ranges::count(test.tasks, Throws) > 0);
  }
}

TEST_F(TaskQueueTest, KnowsWhenEachTaskBegan) {
  TaskQueue<Work> queue(2);
  Work &a = Make(), &b = Make(), &c = Make();
  for (Work* task : {&a, &b, &c}) queue.Add(*task);
  queue.Start();
  const double start = Clock::RealNow();
  scene.Run(1);
  a.Complete.Raise(a);
  // b has moved to the front and c has taken the free place. The times must move along with the
  // tasks.
  EXPECT_EQ(queue.GetRunningTasksTimeStart(), (std::vector{start, Clock::RealNow()}));
}

TEST_F(TaskQueueTest, WhatIsTakenOutReportsInVain) {
  TaskQueue<Work> queue(2);
  Follow(queue);
  Work &a = Make(), &b = Make(), &c = Make();
  for (Work* task : {&a, &b, &c}) queue.Add(*task);
  queue.Start();
  // Removing a running task stops it and frees its place, so c starts at once.
  queue.Remove(a);
  EXPECT_EQ(story, "ab-ac");
  // Nothing is queued any more, so b and c are just stopped, in the order they started, and no end
  // is reported.
  queue.Clear();
  EXPECT_EQ(story, "ab-ac-b-c");
  b.Complete.Raise(b);
  EXPECT_EQ(queue.TaskCount(), 0);
  EXPECT_EQ(story, "ab-ac-b-c");
}

TEST_F(TaskQueueTest, ItsOwnerMayEndItWithTheRun) {
  auto queue = std::make_unique<TaskQueue<Work>>();
  // This destroys the queue while its Start is still on the stack, with one Check inside the other
  // for the two tasks. Each must notice that the queue is gone.
  queue->Complete += [&](Work*) { queue.reset(); };
  queue->Add(Make(Does::Completes));
  queue->Add(Make(Does::Completes));
  queue->Start();
  EXPECT_EQ(story, "ab");
  EXPECT_FALSE(queue);
}

}  // namespace
}  // namespace game
