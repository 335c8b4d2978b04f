#include "game/session/match/BattleMatchMaker.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/server/Pushed.h"
#include "game/session/match/MatchRecords.h"

namespace game {
namespace {

struct MatchMakerTest : testing::Test {
  MatchMakerTest() {
    ControllersManager::Init();
    maker = std::make_unique<BattleMatchMaker>();
    const auto note = [this](std::string_view what) { return [this, what](auto&...) { story += what; }; };
    maker->MatchPendingStarted += note("pending ");
    maker->MatchInfoChanged += note("info ");
    maker->MatchStopped += note("stopped ");
    maker->MatchDestroyed += note("destroyed ");
    maker->StartRequest += note("host ");
    maker->InviteRequest += note("guest ");
    Broadcaster::On<MatchNewUser>() += note("user ");
    Broadcaster::On<BotPackage>() += [this](const BotPackage& bot) { story += "bot " + bot.ID + " "; };
    Broadcaster::On<MatchDelBot>() +=
        [this](const MatchDelBot& bot) { story += "no bot " + std::to_string(bot.id) + " "; };
  }
  std::string Push(const char* name, std::string json) {
    ServerHandlers::OnEvent(name, json);
    return std::exchange(story, {});
  }
  std::string State(std::string id, std::string name) {
    return Push("match_wait", R"({"r":")" + id + R"(","w":3,"s":")" + name + R"("})");
  }

  TestScene scene;
  std::unique_ptr<BattleMatchMaker> maker;
  std::string story;
};

TEST_F(MatchMakerTest, FollowsOneMatchToItsEnd) {
  EXPECT_EQ(Push("match_wait", R"({"s":"Wait"})"), "") << "of which match?";
  EXPECT_EQ(State("a", "Wait"), "pending info ");
  EXPECT_EQ(State("a", "Starting"), "info ");
  EXPECT_TRUE(maker->Matching());
  maker->TryStart();
  EXPECT_EQ(scene.Log(), "Error: Already pending match with GUID a\n");
  EXPECT_EQ(State("a", "game"), "info ");
  EXPECT_EQ(maker->CurrentMatchInfo()->State, CurrentMatchInfo::MatchStates::Unknown);
  EXPECT_EQ(State("a", "End"), "info ");
  EXPECT_FALSE(maker->Matching());
  EXPECT_EQ(State("a", "Wait"), "");
  EXPECT_EQ(State("b", "Wait"), "pending info ");
  EXPECT_EQ(Push("match_create", R"({"rn":"b"})") + State("b", "Destroy"), "host info destroyed ") << "nobody comes";
  EXPECT_EQ(Push("battle_leaveMatch", "{}"), "stopped ");
  EXPECT_FALSE(maker->CurrentMatchInfo());
}

TEST_F(MatchMakerTest, WhoStopsInTheLastMomentIsNotLedAway) {
  State("a", "Starting");
  maker->TryLeaveCurrentMatch();
  EXPECT_EQ(State("a", "WaitMaster") + Push("match_create", R"({"rn":"a"})") + Push("match_invite", R"({"rn":"a"})"),
            "info ");
  EXPECT_EQ(Push("battle_leaveMatch", "{}"), "stopped ");
  EXPECT_EQ(State("b", "WaitMaster") + Push("match_create", R"({"rn":"b"})"), "pending info host ");
}

TEST_F(MatchMakerTest, ReadsWhatTheServerTellsOfTheRoom) {
  EXPECT_EQ(Push("match_create", R"({"rn":"m-1","gmt":"teamdeathmatch","ut":{"7":"red"},
                                  "cfg":{"parameters":{"overtime_blue_respawn":4}}})"),
            "host ");
  const MatchStartData& data = *maker->CurrentMatchStartData();
  EXPECT_TRUE(data.IsValid());
  EXPECT_EQ(data.GameModeType, GameModeType::TeamDeathmatch);
  EXPECT_EQ(data.Configuration.Parameters.OvertimeRedRespawn, 4);
  EXPECT_EQ(maker->usersTeam().at("7"), "red");
  EXPECT_EQ(Push("match_newuser", R"({"gmt":"Deathmatch","ut":{"8":"blue"}})"), "user ");
  EXPECT_EQ(maker->usersTeam().count("7"), 0u);
  EXPECT_EQ(Push("match_newbot", R"({"ID":"1001","weapons":[]})"), "bot 1001 ");
  EXPECT_EQ(Push("match_delbot", R"({"i":1001})"), "no bot 1001 ");

  scene.Log();
  EXPECT_EQ(Push("match_invite", R"({"rn":" ","gmt":"chess"})"), "guest ");
  EXPECT_EQ(scene.Log(), "Error: Unable to parse game mode type chess\n");
  EXPECT_FALSE(maker->CurrentMatchStartData()->IsValid());
  for (const char* damaged : {"", "7", R"({"rn":{}})"}) EXPECT_EQ(Push("match_invite", damaged), "") << damaged;
}

}  // namespace
}  // namespace game
