// Real clients in a real match, each a process of its own. The host, which runs the match and its bots, is killed.
#include <gmock/gmock.h>

#include <set>
#include <thread>

#include "engine/assets/Record.h"
#include "game/meta/GameModeType.h"
#include "tests/OtherContent.h"
#include "tests/TestPrograms.h"

namespace game {
namespace {

struct Hosts : testing::Test, TestPrograms {
  struct State {
    int people = 0, bots = 0, seconds = 0, red = 0, blue = 0, points = 0;
    float wagon = 0;
    bool isRunning = false, isMaster = false;
  };
  static State Ask(backend::Process& player) {
    const std::string told = player.Ask("match");
    State state{.isRunning = told.starts_with("match running"), .isMaster = told.ends_with("master")};
    std::sscanf(told.c_str(), "match %*s %d people %d bots %d s %d:%d %d points wagon %f", &state.people, &state.bots,
                &state.seconds, &state.red, &state.blue, &state.points, &state.wagon);
    return state;
  }
  // Asks until `holds` is true for the answer, or the time is up. Returns the last answer.
  template <class Holds> static State Until(backend::Process& player, double seconds, Holds holds) {
    State state;
    Within(seconds, [&] { return holds(state = Ask(player)); });
    return state;
  }

  // Starts a battle of two clients and four bots. Returns it as the second client sees it.
  State Enter(std::string_view mode) {
    for (int i = 0; i < 2; ++i) AddPlayer();
    for (backend::Process& player : players) TestPrograms::Enter(player, "fight " + std::string(mode));
    const auto isFull = [](const State& state) { return state.isRunning && state.people == 2 && state.bots == 4; };
    const State state = Until(players.back(), 60, isFull);
    EXPECT_TRUE(isFull(state)) << state.people << " people, " << state.bots << " bots";
    return state;
  }
};
struct EachMode : Hosts, testing::WithParamInterface<GameModeType> {};

TEST_P(EachMode, GoesOnWithoutItsHost) {
  const State before = Enter(EnumName(GetParam()));
  players.pop_front();
  const State after = Until(players.back(), 12, [](const State& state) { return state.isMaster; });
  EXPECT_TRUE(after.isMaster && after.isRunning);
  EXPECT_GE(after.bots, 4);
  EXPECT_NEAR(after.seconds, before.seconds - 10, 10) << "its clock goes on";
  EXPECT_GE(after.points, before.points);
  EXPECT_GE(after.red + after.blue, before.red + before.blue);
  const auto isFull = [&](const State& state) { return state.seconds < after.seconds - 1 && state.bots == 5; };
  EXPECT_TRUE(isFull(Until(players.back(), 20, isFull))) << "and it goes on, with somebody in his place";
}

TEST_F(Hosts, GoOnAsGuestsWhenTheirGameStoodStill) {
  Enter("TeamWagonCapture");
  backend::Process &host = players.front(), &guest = players.back();
  host.Say("hang 11");
  EXPECT_TRUE(Until(guest, 10, [](const State& state) { return state.isMaster; }).isMaster);
  const auto isGuest = [](const State& state) { return state.isRunning && !state.isMaster; };
  EXPECT_TRUE(isGuest(Until(host, 20, isGuest)));
  Wait(3);
  const auto isWhole = [](const State& state) { return state.people == 2 && state.bots == 4; };
  const State his = Until(host, 10, isWhole), hers = Ask(guest);  // the host may need ten seconds to see all again
  EXPECT_TRUE(isGuest(his) && hers.isMaster);
  EXPECT_EQ(his.people + his.bots, 6);
  EXPECT_EQ(hers.people + hers.bots, 6);
  EXPECT_NEAR(his.seconds, hers.seconds, 2);
  EXPECT_NEAR(his.wagon, hers.wagon, 0.05f);
}

TEST_F(Hosts, SeeAtOnceThatTheyHaveSleptForTooLong) {
  Enter("TeamDeathmatch");
  backend::Process& host = players.front();
  host.Signal(SIGSTOP);
  Wait(7);
  host.Signal(SIGCONT);
  EXPECT_FALSE(Until(host, 2, [](const State& state) { return !state.isRunning; }).isRunning);
}

TEST_F(Hosts, LeaveTheirBotsBehindBeforeTheyHaveCome) {
  for (int i = 0; i < 2; ++i) {
    ASSERT_NE(AddPlayer().Hear("lobby", 60), "");
    players.back().Say("fight TeamDeathmatch");
  }
  Until(players.front(), 60, [](const State& state) { return state.bots > 0; });
  players.pop_front();
  const auto isFull = [](const State& state) { return state.isRunning && state.people == 1 && state.bots == 5; };
  EXPECT_TRUE(isFull(Until(players.back(), 30, isFull)));
}

TEST(Guests, SeeTheSameWinner) {
  const engine::TemporaryFolder folder;
  TestPrograms programs(ShortBattles(folder.Path(), 30));
  for (int i = 0; i < 3; ++i) programs.AddPlayer();
  for (backend::Process& player : programs.players) ASSERT_NE(player.Hear("lobby", 60), "");
  for (backend::Process& player : programs.players) player.Say("fight TeamDeathmatch");
  // Shortly before the end each client, guests included, defeats others.
  for (backend::Process& player : programs.players)
    Hosts::Until(player, 60, [](const Hosts::State& state) { return state.isRunning && state.seconds < 10; });
  for (int round = 0; round < 3; ++round) {
    for (backend::Process& player : programs.players) player.Say("hurt 1500");
    std::this_thread::sleep_for(std::chrono::seconds(1));
  }
  std::set<std::string> ends;
  for (backend::Process& player : programs.players) {
    std::string told;
    for (int tries = 0; tries < 120 && (told.empty() || told == "result none"); ++tries) {
      player.Say("result");
      told = player.Hear("result", 5);
      std::this_thread::sleep_for(std::chrono::milliseconds(500));
    }
    char result[8] = "", team[8] = "", winner[8] = "";
    ASSERT_EQ(std::sscanf(told.c_str(), "result %7s for %7[a-z], winner %7[a-z]", result, team, winner), 3) << told;
    const std::string expected = winner == std::string("none") ? "Draw" : winner == std::string(team) ? "Win" : "Fail";
    EXPECT_EQ(result, expected) << told;
    ends.insert(told.substr(told.find("winner")));
  }
  EXPECT_THAT(ends, testing::SizeIs(1));
}

INSTANTIATE_TEST_SUITE_P(Modes, EachMode, testing::ValuesIn(BattleModes()),
                         [](const auto& mode) { return std::string(EnumName(mode.param)); });

}  // namespace
}  // namespace game
