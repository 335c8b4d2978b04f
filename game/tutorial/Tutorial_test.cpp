// A new player's way through the tutorial, with the local meta server.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/meta/GameModeType.h"
#include "game/services/AnalyticsFile.h"
#include "game/session/match/IMatchController.h"
#include "game/tutorial/ITutorialManager.h"
#include "tests/TestClient.h"

namespace game {
namespace {

struct TutorialTest : testing::Test {
  TutorialTest() {
    EXPECT_TRUE(client.SignIn());
    TheGame::ioc().getClass<ITutorialManager>();
    server->heard.clear();
  }

  // The tutorial steps that the client asks the server for, and the step that the profile has then.
  std::string Asked() {
    client.scene.Frames(5);
    std::string steps;
    std::istringstream heard(std::exchange(server->heard, {}));
    for (std::string line; std::getline(heard, line);) {
      if (line.find("tutor_step") != std::string::npos) steps += line;
    }
    return steps + " " + std::to_string(Profile().TutorialStep());
  }
  std::string Start(GameModeType mode = GameModeType::TeamDeathmatch) {
    Broadcaster::Raise(BattleStarted{mode});
    return Asked();
  }
  std::string Finish() {
    Broadcaster::Raise(BattleFinished{nullptr});
    return Asked();
  }

  const TemporaryFolder folder;
  std::shared_ptr<TestServer> server = std::make_shared<TestServer>(
      backend::MetaSettings{.content = "build/content", .data = folder.Path(), .account = "new", .countdown = 0});
  TestClient client{server, "build/content"};
};

TEST_F(TutorialTest, GoesOnWithTheFirstBattles) {
  EXPECT_EQ(Start(), " 0");
  EXPECT_TRUE(TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep());
  EXPECT_EQ(Asked(), R"(["tutor_step",{"i":1}] 1)");
  EXPECT_EQ(Start(GameModeType::Test), " 1");
  EXPECT_EQ(Finish(), " 1");
  for (int step = 2; step <= 8; step += 2) {
    EXPECT_EQ(Start(), Format(R"(["tutor_step",{"i":{0}}] {0})", step));
    EXPECT_EQ(Start(), Format(" {0}", step));
    if (step < 8) EXPECT_EQ(Finish(), Format(R"(["tutor_step",{"i":{0}}] {0})", step + 1));
  }
  EXPECT_EQ(Finish(), " 8");
  EXPECT_FALSE(TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep());

  const std::string events = ReadFile(Folders::Data() / AnalyticsFile::FileName).value_or("");
  EXPECT_NE(events.find("characterEditTutorialStep"), std::string::npos);
  EXPECT_NE(events.find(R"("tutorialStep":8)"), std::string::npos);
}

struct Arrows : TutorialTest {
  SpecialButton& Add(std::string name) {
    SceneObject& object = client.scene.Add<UiRect>().Object();
    object.SetActive(false);
    SpecialButton& button = object.Add<SpecialButton>();
    button.TutorialName = std::move(name);
    object.SetActive(true);
    client.scene.Frames(2);
    return button;
  }
  bool IsAt(const SpecialButton& button) {
    client.scene.Frames(10);
    return !button.Object().Children().empty();
  }
  void GoOn() {
    TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep();
    Asked();
  }

  SpecialButton &name = Add("name"), &battle = Add("battle");
};

TEST_F(Arrows, LeadToANameAndThenToBattles) {
  EXPECT_TRUE(IsAt(name) && !IsAt(battle));
  name.clicked.Raise();
  for (int step = 1; step <= 8; ++step, GoOn()) EXPECT_TRUE(!IsAt(name) && IsAt(battle)) << "before step " << step;
  EXPECT_FALSE(IsAt(battle));
}

TEST_F(Arrows, AreGoneWhileOneWaitsForABattle) {
  BattleMatchMaker& matches = Matches();
  GoOn();
  EXPECT_TRUE(IsAt(battle)) << "one may fight without a name";
  matches.TryStart();
  EXPECT_FALSE(IsAt(battle));
  matches.TryLeaveCurrentMatch();
  EXPECT_TRUE(IsAt(battle));
}

}  // namespace
}  // namespace game
