#include "engine/core/Engine.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/core/Preferences.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

TEST(Engine, AFrameHasOneOrder) {
  static std::string story;
  story.clear();
  struct Hooks : Component {
    void OnStep() override { story += "step "; }
    void OnFrame() override { story += "frame "; }
    void OnAnimate() override { story += "pose "; }
    void OnLateFrame() override { story += "late "; }
    Routine Tell(Wait wait, std::string text) {
      for (;;) {
        co_await wait;
        story += text + " ";
      }
    }
  };
  TestScene scene;
  Hooks& hooks = scene.Add<Hooks>();
  hooks.StartRoutine(hooks.Tell(nextStep(), "after-step"));
  hooks.StartRoutine(hooks.Tell(nextFrame(), "routine"));
  hooks.StartRoutine(hooks.Tell(endOfFrame(), "end"));
  constexpr const char* Names[] = {"Input", "Receive", "Simulate", "Animate", "Layout", "Draw", "Send"};
  for (int phase = 0; phase < 7; ++phase) {
    Engine::Current().At(static_cast<Phase>(phase)) += [=] { story += std::string(Names[phase]) + " "; };
  }
  Engine::Post([] {
    story += "posted ";
    Engine::Post([] { story += "by-it "; });
  });

  Engine::Current().Step(2 * Clock::StepLength());
  EXPECT_EQ(
      story,
      "Input posted by-it Receive step Simulate after-step step Simulate after-step frame routine Animate pose late "
      "Layout Draw end Send ");

  story.clear();
  Clock::SetScale(0);
  scene.Frames();
  EXPECT_EQ(story, "Input Receive frame routine Animate pose late Layout Draw end Send ");
}

TEST(Engine, StepsFollowGameTime) {
  struct Counter : Component {
    void OnStep() override { ++steps; }
    int steps = 0;
  };
  TestScene scene;
  Counter& counter = scene.Add<Counter>();
  scene.Frames(600);
  EXPECT_EQ(counter.steps, 600);
  Engine::Current().Step(10);  // after a long pause only a third of a second is caught up with
  EXPECT_EQ(counter.steps, 620);
  Clock::SetStepLength(-1);
  EXPECT_NE(scene.Log(), "");
}

TEST(Clock, ALongFrameCanBeLivedInSteps) {
  TestScene scene;
  const double before = Clock::Now();
  std::string steps;
  const auto tell = [&] {
    steps += std::to_string(std::lround((Clock::Now() - before) * 1000)) + "+" +
             std::to_string(std::lround(Clock::FrameTime() * 1000)) + " ";
  };
  Engine::Current().Step(0.1);
  EXPECT_NEAR(Clock::SmoothFrameTime(), 1 / 30.0f, 1e-4f) << "a fifth of the way to a tenth of a second";
  InSteps(0.02f, tell);
  InSteps(0.25f, tell);
  EXPECT_EQ(steps, "20+20 40+20 60+20 80+20 100+20 100+100 ");
  EXPECT_THROW(InSteps(0.02f, [] { throw std::runtime_error("no"); }), std::runtime_error);
  tell();
  EXPECT_TRUE(steps.ends_with(" 100+100 ")) << steps;
}

TEST(Engine, LeavesTheWaitingToADisplayThatIsAsFast) {
  const TemporaryFolder folder;
  const auto secondsWith = [&](int refreshRate) {
    Engine engine({.content = folder.Path(), .data = folder.Path()});
    Device::Current().refreshRate = refreshRate;
    Clock::SetTargetRate(10);
    engine.At(Phase::Send) += [] {
      if (Clock::Frame() == 4) Engine::Current().Quit();
    };
    engine.Run();
    return Clock::RealNow();
  };
  EXPECT_LT(secondsWith(10), secondsWith(60) * 0.8);
}

TEST(Engine, WhoIsPutAsideStandsStillAndHasSavedAll) {
  const TemporaryFolder folder;
  Engine engine({.content = folder.Path(), .data = folder.Path(), .fixedFrame = 0.02});
  Preferences::Set("name", "Ann");
  engine.Pause(true);
  EXPECT_TRUE(ReadFile(folder.Path() / "preferences.json")) << "the system may end it there";
  int looks = 0;
  engine.At(Phase::Input) += [&] {
    if (++looks == 3) engine.Pause(false);
    if (looks == 5) engine.Quit();
  };
  engine.Run();
  EXPECT_EQ(Clock::Frame(), 2u) << "while it is there again";
}

TEST(Engine, OtherThreadsHandOver) {
  TestScene scene;
  std::thread([] { Log::Error("from afar"); }).join();
  EXPECT_EQ(scene.Log(), "");
  scene.Frames();
  EXPECT_EQ(scene.Log(), "Error: from afar\n");
}

TEST(Engine, WhatNobodyRanEndsWithIt) {
  bool wasRun = false;
  {
    const TestScene scene;
    Engine::Post([&] { wasRun = true; });
  }
  TestScene next;
  next.Frames();
  EXPECT_FALSE(wasRun);
}

TEST(Preferences, AreOnTheDiskWithinFiveSeconds) {
  TestScene scene;
  Preferences::Set("volume", 0.3f);
  Preferences::Set("name", "Ann");
  EXPECT_EQ(Preferences::GetInt("volume", 7), 7);
  scene.Run(5.1);
  std::string saved;  // another thread writes the file: wait for it
  for (int i = 0; i < 500 && saved.empty(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    saved = ReadFile(Folders::Data() / "preferences.json").value_or("");
  }
  EXPECT_NE(saved.find("\"Ann\""), saved.npos);
}

TEST(Preferences, WhatIsSetWhileTheGameEndsIsKept) {
  struct Leaver : Component {
    void OnDisable() override {
      Preferences::Set("left", 1);
      Preferences::Set("volume", 0.25f);
      Preferences::Set("speed", 2.0f);
      Preferences::Set("name", "Ann");
    }
  };
  const TemporaryFolder folder;
  const EngineSettings settings{.content = folder.Path(), .data = folder.Path()};
  {
    const Engine engine(settings);
    SceneObject::Create("leaver").Add<Leaver>();
  }
  {
    const Engine next(settings);
    EXPECT_EQ(Preferences::GetInt("left", 0), 1);
    EXPECT_EQ(Preferences::GetFloat("volume", 1), 0.25f);
    EXPECT_EQ(Preferences::GetFloat("speed", 1), 2) << "no whole number";
    EXPECT_EQ(Preferences::GetText("name", ""), "Ann");
    Preferences::Delete("left");
  }
  const Engine last(settings);
  EXPECT_FALSE(Preferences::Has("left"));
}

TEST(Device, IsKnownAgainAndSpeaksItsOwnersLanguage) {
  const TemporaryFolder folder;
  const char* const usual = std::getenv("LANG");
  const std::string before = usual ? usual : "C";
  std::string id;
  for (const auto& [locale, language] : {std::pair("de_DE.UTF-8", "German"), {"ru", "Russian"}, {"C", "English"}}) {
    setenv("LANG", locale, 1);
    const Engine engine({.content = folder.Path(), .data = folder.Path()});
    EXPECT_EQ(Device::Current().language, language);
    EXPECT_GT(Device::Current().memoryMB, 1025) << "or it gets the coarse pictures";
    if (id.empty()) id = Device::Current().id;
    EXPECT_EQ(Device::Current().id, id) << "or each start would have a new player";
  }
  setenv("LANG", before.c_str(), 1);
}

TEST(Random, IsAnotherAtEachStart) {
  const TemporaryFolder folder;
  const auto draw = [&] {
    const Engine engine({.content = folder.Path(), .data = folder.Path()});
    return Random::Shared().Below(1'000'000'000);
  };
  EXPECT_NE(draw(), draw());
}

TEST(Log, FaultsAreToldAlsoWhenItIsQuiet) {
  TestScene scene;
  Log::SetEnabled(false);
  Log::Info("much");
  Log::Error("fault");
  EXPECT_EQ(scene.Log(), "Error: fault\n");
}

TEST(Log, StrangersCantGiveATerminalOrders) {
  std::string told;
  TestScene scene;
  Log::Received() += [&](const LogRecord& record) { told = record.text + record.stack; };
  Log::Write(LogType::Error, "Нет\t\x1b]0;title\x07\n\x9bJ", " on \u009bJ\x7f\r");
  EXPECT_EQ(told, "Нет\t�]0;title�\n\t�J on �J��");
}

TEST(Preferences, ADamagedFileCostsOneLine) {
  TestScene scene;
  WriteFile(Folders::Data() / "preferences.json", R"({"volume": 0.3, "na)");
  EXPECT_EQ(Preferences::GetFloat("volume", 1), 1);
  const std::string log = scene.Log();
  EXPECT_NE(log.find("preferences.json is damaged"), log.npos);
  EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 1);
}

}  // namespace
}  // namespace engine
