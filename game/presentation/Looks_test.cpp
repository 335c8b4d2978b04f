// Real clients, each a process of its own, look at each other in a battle.
#include "tests/Looks.h"

#include "tests/TestPrograms.h"

namespace game {
namespace {

struct LooksTest : testing::Test, TemporaryFolder, TestPrograms {
  LooksTest() : TestPrograms(LongDeaths(Path())) {}

  backend::Process& Come() {
    backend::Process& player = AddPlayer();
    EXPECT_NE(player.Hear("lobby", 60), "");
    player.Say("duel");
    return player;
  }

  // All say the same of everybody, with these words in it.
  void Agree(const std::vector<std::string>& words) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds Lasting{2};  // longer than anybody takes to appear
    constexpr std::chrono::seconds Patience{60};
    std::vector<std::string> told;
    const auto agree = [&] {
      told.clear();
      for (backend::Process& player : players) {
        player.Say("looks");
        told.push_back(player.Hear("looks", 5));
      }
      const auto has = [&](const std::string& word) { return told.front().find(word) != std::string::npos; };
      return std::ranges::all_of(words, has) &&
             std::ranges::all_of(told, [&](const std::string& one) { return Looks::AreAlike(told.front(), one); });
    };
    const auto latest = Clock::now() + Patience;
    for (auto since = Clock::now(); Clock::now() - since < Lasting;) {
      if (!agree()) since = Clock::now();
      if (Clock::now() > latest)
        return (void)(ADD_FAILURE() << testing::PrintToString(words) << "\n" << testing::PrintToString(told));
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
  }
};

TEST_F(LooksTest, AreTheSameForEverybody) {
  backend::Process &ann = Come(), &bob = Come();
  Agree({"10001 alive in BodyM1", "10002 alive in BodyM1"});
  bob.Say("dress BodyM2");
  Agree({"10002 alive in BodyM2"});
  for (const char* what : {"hold q", "release q", "hold d"}) ann.Say(what);
  Agree({"S1_Pistol"});
  ann.Say("release d");
  ann.Say("hurt 9999");
  Come();
  Agree({"10002 dead", "10003 alive"});
  Agree({"10002 alive in BodyM2", "10003 alive"});
}

}  // namespace
}  // namespace game
