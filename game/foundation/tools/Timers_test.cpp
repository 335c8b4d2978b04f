/*
 * Steps the engine by chosen frame lengths and checks what the ticks, alarms and rates make of
 * them. The controllers are added by name, as their classes are local to the source file. Each
 * test builds its own scene, and within a test the time already passed carries over from step to
 * step.
 */
#include "game/foundation/tools/Timers.h"

#include <gtest/gtest.h>

#include "engine/core/Engine.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

TEST(Timers, ALongFrameTicksOnceAndLeavesTheRest) {
  TestScene scene;
  SceneObject::Create("GameTimer").Add("TimerController");
  int seconds = 0, minutes = 0;
  const Ref<ITimerController> timer = FindController<ITimerController>();
  timer->SecondTick += [&] { ++seconds; };
  timer->MinuteTick += [&] { ++minutes; };
  Engine::Current().Step(2.5);
  EXPECT_EQ(seconds, 1);
  // 1.5 seconds were left over, so even a tiny frame brings the second tick.
  Engine::Current().Step(0.01);
  EXPECT_EQ(seconds, 2);
  // 2.51 seconds have passed before this, which makes about 122 in the end and two full minutes.
  scene.Run(120);
  EXPECT_NEAR(seconds, 122, 1);
  EXPECT_EQ(minutes, 2);
}

TEST(Timers, AnAlarmRingsOnceOrAgainAndAgain) {
  TestScene scene;
  std::string story;
  const Ref<Timer> once = Timer::Create(1, [&] { story += "once "; });
  const Ref<Timer> always = Timer::Create(
      2, [&] { story += "always "; }, true);
  scene.Run(0.5);
  // Moves the alarm from 1 to 1.5, so at 1.2 it is still silent.
  once->Reload();
  scene.Run(0.7);
  EXPECT_EQ(story, "");
  // Up to 6.2 seconds: one rings at 1.5, the other at about 2, 4 and 6.
  scene.Run(5);
  EXPECT_EQ(story, "once always always always ");
  EXPECT_FALSE(once);
  EXPECT_TRUE(always);
}

TEST(Timers, StepsAreAsLongAsFrames) {
  TestScene scene;
  SceneObject::Create("FPSController").Add("FPSController");
  // Three seconds of frames fill the window, and two more make sure that it closes.
  for (int i = 0; i < 3 * 45 + 2; ++i) Engine::Current().Step(1 / 45.0);
  EXPECT_FLOAT_EQ(Clock::StepLength(), 1 / 45.0f);
  Clock::SetScale(0);
  scene.Run(10);
  EXPECT_FLOAT_EQ(Clock::StepLength(), 1 / 45.0f) << "while the game stands still there is nothing to measure";
  Clock::SetScale(1);
  // The window under way still holds frames of the old rate. Seven seconds are enough for a whole
  // new one after it.
  scene.Run(7);
  EXPECT_FLOAT_EQ(Clock::StepLength(), 1 / 60.0f);
  // One frame at a rate of 4 among many at 60 lowers the mean to 59 at worst, and 1/59 differs
  // from 1/60 by less than 0.0003.
  Engine::Current().Step(0.25);
  for (int second = 0; second < 6; ++second) {
    scene.Run(1);
    EXPECT_NEAR(Clock::StepLength(), 1 / 60.0f, 0.001f) << "after one long frame";
  }
}

TEST(Timers, RatesOfAWindow) {
  TestScene scene;
  FrameCounter counter(1);
  int windows = 0;
  counter.onTime += [&] { ++windows; };
  // The seventh frame reaches the full second and closes the window. The eighth already belongs to
  // the next.
  for (double length : {0.1, 0.1, 0.05, 0.05, 0.2, 0.25, 0.25, 0.1}) {
    Engine::Current().Step(length);
    counter.Calculate();
  }
  EXPECT_EQ(windows, 1);
  EXPECT_EQ(counter.FrameMin(), 4);
  EXPECT_EQ(counter.FrameMean(), 11);  // of 10, 10, 20, 20, 5 and 4; the frame that ends the window doesn't count
  EXPECT_EQ(counter.LastFramerate(), 10);
}

}  // namespace
}  // namespace game
