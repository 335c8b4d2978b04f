// Real clients in a real match, each a process of its own. Its host, who runs it and the bots, is killed.
#include <gmock/gmock.h>

#include <set>
#include <thread>

#include "engine/assets/Record.h"
#include "game/meta/GameModeType.h"
#include "tests/ShortBattles.h"
#include "tests/TestPrograms.h"

namespace game {
namespace {

struct Hosts : testing::TestWithParam<GameModeType>, TestPrograms {
  struct State {
    int people = 0, bots = 0, seconds = 0, red = 0, blue = 0, points = 0;
    float wagon = 0;
    bool isRunning = false, isMaster = false;
  };
  static State Ask(backend::Process& player) {
    player.Say("match");
    const std::string told = player.Hear("match", 5);
    State state{.isRunning = told.starts_with("match running"), .isMaster = told.ends_with("master")};
    std::sscanf(told.c_str(), "match %*s %d people %d bots %d s %d:%d %d points wagon %f", &state.people, &state.bots,
                &state.seconds, &state.red, &state.blue, &state.points, &state.wagon);
    return state;
  }
  // The last one that was told.
  template <class Holds> static State Until(backend::Process& player, double seconds, Holds holds) {
    using Clock = std::chrono::steady_clock;
    const auto latest = Clock::now() + std::chrono::duration<double>(seconds);
    State state;
    do {
      state = Ask(player);
    } while (!holds(state) && Clock::now() < latest);
    return state;
  }
};

TEST_P(Hosts, LeaveTheMatchAsItWas) {
  for (int i = 0; i < 2; ++i) {
    ASSERT_NE(AddPlayer().Hear("lobby", 60), "");
    players.back().Say("fight " + std::string(EnumName(GetParam())));
  }
  const auto isFull = [](const State& state) { return state.isRunning && state.people == 2 && state.bots == 4; };
  const State before = Until(players.back(), 60, isFull);
  ASSERT_TRUE(isFull(before)) << before.people << " people, " << before.bots << " bots";

  players.pop_front();
  const State after = Until(players.back(), 12, [](const State& state) { return state.isMaster; });
  EXPECT_TRUE(after.isMaster && after.isRunning);
  EXPECT_EQ(after.bots, 4);
  EXPECT_NEAR(after.seconds, before.seconds - 5, 5);
  EXPECT_GE(after.points, before.points);
  EXPECT_GE(after.red + after.blue, before.red + before.blue);
  const State later = Until(players.back(), 10, [&](const State& state) { return state.seconds < after.seconds - 1; });
  EXPECT_TRUE(later.isRunning && later.bots == 4) << "and it goes on";
}

// All see the same end.
TEST(Guests, SeeTheSameWinner) {
  const engine::TemporaryFolder folder;
  TestPrograms programs(ShortBattles(folder.Path(), 20));
  for (int i = 0; i < 3; ++i) {
    ASSERT_NE(programs.AddPlayer().Hear("lobby", 60), "");
    programs.players.back().Say("fight TeamDeathmatch");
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

INSTANTIATE_TEST_SUITE_P(Modes, Hosts, testing::ValuesIn(BattleModes),
                         [](const auto& mode) { return std::string(EnumName(mode.param)); });

}  // namespace
}  // namespace game
