// Real clients, each a process of its own, with the servers' program between them.
#include <gtest/gtest.h>

#include "tests/TestPrograms.h"

namespace game {
namespace {

struct PlayersTest : testing::TestWithParam<int>, TestPrograms {
  PlayersTest() {
    for (int i = 0; i < GetParam(); ++i) AddPlayer();  // the first one hosts
  }
  static std::string Count(std::string place, std::size_t count) { return place + " " + std::to_string(count); }
  void AllHear(const std::string& place) {
    for (backend::Process& player : players) ASSERT_NE(player.Hear(place, 60), "") << place;
  }
};

TEST_P(PlayersTest, MeetAndGoOnWithoutTheirHost) {
  AllHear(Count("lobby", players.size()));
  ASSERT_FALSE(HasFailure());
  for (backend::Process& player : players) {
    player.Say("battle");
    if (&player == &players.front()) EXPECT_EQ(player.Hear("battle", 60), "battle 1 master");
  }
  AllHear(Count("battle", players.size()));

  players.pop_front();
  int masters = 0;
  for (backend::Process& player : players) {
    const std::string place = player.Hear(Count("battle", players.size()), 30);
    EXPECT_NE(place, "");
    masters += place.ends_with("master");
  }
  EXPECT_EQ(masters, 1);

  players.front().Say("lobby");
  EXPECT_EQ(players.front().Hear("lobby", 30), "lobby 1 master");
}

TEST_P(PlayersTest, ComeBackWhenTheServersWereGone) {
  AllHear(Count("lobby", players.size()));
  ASSERT_FALSE(HasFailure());
  KillServers();
  AllHear("dialog");
  StartServers();
  for (backend::Process& player : players) player.Say("ok");
  AllHear(Count("lobby", players.size()));
}

// Before the slow host has made the room, the others begin to make rooms of their own.
TEST(Players, MeetAlsoWhenTheirHostIsSlow) {
  TestPrograms programs("build/content");
  for (int i = 0; i < 3; ++i) programs.AddPlayer();
  for (backend::Process& player : programs.players) EXPECT_NE(player.Hear("lobby 3", 60), "");
  for (backend::Process& player : programs.players) {
    player.Say("fight TeamDeathmatch");
    if (&player == &programs.players.front()) player.Say("hang 5");
  }
  EXPECT_TRUE(programs.Within(60, [&] { return programs.FightTogether(); }));
}

TEST(Players, AreRidOfWhoIsAwayForLong) {
  TestPrograms programs("build/content");
  for (int i = 0; i < 2; ++i) programs.AddPlayer();
  backend::Process &ann = programs.players.front(), &bob = programs.players.back();
  for (backend::Process* player : {&ann, &bob}) ASSERT_NE(player->Hear("lobby 2", 60), "");
  bob.Say("minimise 21");
  EXPECT_NE(ann.Hear("lobby 1", 30), "") << "he is still away";
  bob.Say("restore");
  EXPECT_NE(ann.Hear("lobby 2", 60), "") << "he is led back without a dialog";
}

INSTANTIATE_TEST_SUITE_P(Number, PlayersTest, testing::Values(2, 8), testing::PrintToStringParamName());

}  // namespace
}  // namespace game
