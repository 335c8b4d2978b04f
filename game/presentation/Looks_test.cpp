// Real clients, each a process of its own, look at each other in a battle.
#include "tests/Looks.h"

#include "tests/TestPrograms.h"

namespace game {
namespace {

struct LooksTest : testing::Test, TemporaryFolder, TestPrograms {
  LooksTest() : TestPrograms(LongDeaths(Path())) {}

  backend::Process& Come(const std::string& battle = "duel") {
    backend::Process& player = AddPlayer();
    EXPECT_NE(player.Hear("lobby", 60), "");
    player.Say(battle);
    return player;
  }
  static std::string Told(backend::Process& player) {
    player.Say("looks");
    return player.Hear("looks", 5);
  }

  // All say the same of everybody, with these words in it.
  void Agree(const std::vector<std::string>& words) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds Lasting{2};  // longer than anybody takes to appear
    constexpr std::chrono::seconds Patience{60};
    std::vector<std::string> told;
    const auto agree = [&] {
      told.clear();
      for (backend::Process& player : players) told.push_back(Told(player));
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

// They run about, die and come back all the time. What differs for seconds stays so.
TEST_F(LooksTest, OfBotsAreTheSameToo) {
  backend::Process &ann = Come("fight Deathmatch"), &bob = Come("fight Deathmatch");
  const auto looks = [](backend::Process& player) {  // by id, but for the place
    std::map<std::string, std::string> all;
    std::istringstream told(Told(player));
    told.ignore(std::string("looks:").size());
    for (std::string look; std::getline(told, look, ';') && look != " ";)
      all[look.substr(0, look.find(' ', 1))] = look.substr(0, look.find(" at "));
    return all;
  };
  const auto isThere = [&](backend::Process& player) { return looks(player).size() == 6; };
  for (int tries = 0; tries < 600 && !(isThere(ann) && isThere(bob)); ++tries)
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  std::map<std::string, int> wrong;  // how often in a row
  const auto isMomentary = [&](const std::string& what, bool isWrong) {
    wrong[what] = isWrong ? wrong[what] + 1 : 0;
    return wrong[what] < 10;
  };
  for (int i = 0; i < 30; ++i) {
    auto seen = looks(ann), others = looks(bob);
    EXPECT_TRUE(isMomentary("count", seen.size() != 6)) << "for whoever comes late a bot has to go first";
    for (const auto& [id, look] : seen) EXPECT_TRUE(isMomentary(id, look != others[id])) << look << "\n" << others[id];
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
  }
}

}  // namespace
}  // namespace game
