#include "engine/core/Routine.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace engine {
namespace {

struct Actor : Component {
  static inline int living = 0;
  struct Local {
    Local() { ++living; }
    ~Local() { --living; }
  };

  Routine Count(Wait wait, int times) {
    const Local local;
    for (int i = 0; i < times; ++i) {
      co_await wait;
      ++count;
    }
  }
  Routine Outer(int innerTimes) {
    const Local local;
    co_await Count(nextFrame(), innerTimes);
    count += 100;
  }
  Routine Failing() {
    co_await nextFrame();
    throw std::runtime_error("inner");
  }
  Routine Catching() {
    try {
      co_await Failing();
    } catch (const std::runtime_error&) {
      count = -1;
    }
  }
  Routine StopsItself() {
    const Local local;
    handle.Stop();
    count = 1;
    co_await nextFrame();
    count = 2;
  }
  Routine After(RoutineHandle other) {
    co_await other;
    count += 1000;
  }

  int count = 0;
  RoutineHandle handle;
};

class RoutineTest : public testing::Test {
 protected:
  RoutineTest() { Actor::living = 0; }
  ~RoutineTest() override { EXPECT_EQ(Actor::living, 0); }
  TestScene scene;
  Actor& actor = scene.Add<Actor>();
};

TEST_F(RoutineTest, EveryWaitGoesOnInItsFrame) {
  struct Case {
    const char* name;
    Wait wait;
    int frames;
  } const cases[] = {
      {"next frame", nextFrame(), 1},
      {"three frames", frames(3), 3},
      {"no frames", frames(0), 0},
      {"a tenth of a second", seconds(0.1), 6},
      {"no time", seconds(0), 1},
      {"real time", realSeconds(0.05), 3},
      {"a step", nextStep(), 1},
      {"end of frame", endOfFrame(), 1},
      {"what holds", until([] { return true; }), 0},
  };
  for (const Case& c : cases) {
    actor.count = 0;
    const RoutineHandle handle = actor.StartRoutine(actor.Count(c.wait, 1));
    for (int frame = 0; frame < c.frames; ++frame) {
      EXPECT_EQ(actor.count, 0) << c.name << " after " << frame;
      scene.Frames();
    }
    EXPECT_EQ(actor.count, 1) << c.name;
    EXPECT_FALSE(handle.IsRunning()) << c.name;
  }
}

TEST_F(RoutineTest, AnInnerRoutineIsAPartOfTheOuter) {
  actor.StartRoutine(actor.Outer(2));
  scene.Frames(2);
  EXPECT_EQ(actor.count, 102);
  RoutineHandle stopped = actor.StartRoutine(actor.Outer(2));
  EXPECT_EQ(Actor::living, 2);
  stopped.Stop();
  EXPECT_EQ(Actor::living, 0);
  actor.StartRoutine(actor.Catching());
  scene.Frames();
  EXPECT_EQ(actor.count, -1);
}

TEST_F(RoutineTest, StopsFromInsideAtItsNextWait) {
  struct Starter : Actor {
    Routine Run() {
      co_await nextFrame();
      co_await StopsItself();
    }
  };
  Starter& starter = scene.Add<Starter>();
  starter.handle = starter.StartRoutine(starter.Run());
  scene.Frames(3);
  EXPECT_EQ(starter.count, 1);
  EXPECT_FALSE(starter.handle.IsRunning());
}

TEST_F(RoutineTest, EndsWithDeactivationButNotWithItsComponentSwitchedOff) {
  actor.StartRoutine(actor.Count(nextFrame(), 100));
  actor.Enable(false);
  scene.Frames();
  EXPECT_EQ(actor.count, 1);
  actor.Object().SetActive(false);
  scene.Frames();
  EXPECT_EQ(actor.count, 1);
  EXPECT_FALSE(actor.StartRoutine(actor.Count(nextFrame(), 1)));
  Actor& other = scene.Add<Actor>();
  other.StartRoutine(other.Count(nextFrame(), 100));
  other.Destroy();
  scene.Frames();
  EXPECT_EQ(Actor::living, 0) << "and with its component's end";
}

TEST_F(RoutineTest, OthersWaitForItsEnd) {
  const RoutineHandle first = actor.StartRoutine(actor.Count(nextFrame(), 2));
  actor.StartRoutine(actor.After(first));
  scene.Frames(3);
  EXPECT_EQ(actor.count, 1002);
}

TEST_F(RoutineTest, WhatItThrowsIsLoggedAndEndsIt) {
  const RoutineHandle handle = actor.StartRoutine(actor.Failing());
  scene.Frames();
  EXPECT_FALSE(handle.IsRunning());
  EXPECT_EQ(scene.Log(), "Exception: inner\n");
}

}  // namespace
}  // namespace engine
