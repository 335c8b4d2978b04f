// A new player's way through the tutorial, with the local meta server.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/ui/UiRect.h"
#include "game/meta/GameModeType.h"
#include "game/services/AnalyticsFile.h"
#include "game/session/match/IMatchController.h"
#include "game/tutorial/ITutorialManager.h"
#include "game/tutorial/SpecialButton.h"
#include "tests/TestClient.h"

namespace game {
namespace {

struct TutorialTest : testing::Test {
  TutorialTest() { EXPECT_TRUE(client.SignIn()), server->heard.clear(); }

  // What it asks the server for, and the step that comes of it.
  std::string Asked() {
    client.scene.Frames(5);
    std::string steps;
    std::istringstream heard(std::exchange(server->heard, {}));
    for (std::string line; std::getline(heard, line);) {
      if (line.find("tutor_step") != std::string::npos) steps += line;
    }
    return steps + " " + std::to_string(client.Player().TutorialStep());
  }
  std::string Start(GameModeType mode = GameModeType::TeamDeathmatch) {
    ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::BattleStarted, mode);
    return Asked();
  }
  std::string Finish() {
    ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::BattleFinished);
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

TEST_F(TutorialTest, AnArrowLeadsToBattleUntilItsLastStep) {
  SpecialButton& button = client.scene.Add<UiRect>().Object().Add<SpecialButton>();
  button.SetButtonName("battle");
  client.scene.Frames(2);
  for (int step = 1; step <= 8; ++step) {
    EXPECT_EQ(button.Object().Children().size(), 1u) << "before step " << step;
    TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep();
    Asked();
  }
  EXPECT_TRUE(button.Object().Children().empty());
}

TEST_F(TutorialTest, NoArrowWhileOneWaitsForABattle) {
  SpecialButton& button = client.scene.Add<UiRect>().Object().Add<SpecialButton>();
  button.SetButtonName("battle");
  const auto hasArrow = [&] { return client.scene.Frames(10), !button.Object().Children().empty(); };
  BattleMatchMaker& matches = TheGame::ioc().getClass<IMatchController>()->Battle();
  EXPECT_TRUE(hasArrow());
  TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep();
  matches.TryStart();
  EXPECT_FALSE(hasArrow());
  matches.TryLeaveCurrentMatch();
  EXPECT_TRUE(hasArrow());
}

}  // namespace
}  // namespace game
