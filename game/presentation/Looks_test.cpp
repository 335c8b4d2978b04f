// Real clients, each a process of its own, look at each other in a battle.
#include "tests/Looks.h"

#include "tests/TestPrograms.h"

namespace game {
namespace {

struct LooksTest : testing::Test, TemporaryFolder, TestPrograms {
  LooksTest() : TestPrograms(LongDeaths(Path(), 20)) {}

  backend::Process& Come(const std::string& battle = "duel") {
    backend::Process& player = AddPlayer();
    Enter(player, battle);
    return player;
  }

  // Waits until all clients say the same of everybody, with these words in it.
  void Agree(const std::vector<std::string>& words) {
    constexpr double Lasting = 2;  // seconds; longer than anybody takes to appear
    std::vector<std::string> told;
    const auto agree = [&] {
      told.clear();
      for (backend::Process& player : players) told.push_back(player.Ask("looks"));
      const auto has = [&](const std::string& word) { return told.front().find(word) != std::string::npos; };
      return std::ranges::all_of(words, has) &&
             std::ranges::all_of(told, [&](const std::string& one) { return Looks::AreAlike(told.front(), one); });
    };
    double since = Now();
    const auto areAgreed = [&] {
      if (!agree()) since = Now();
      return Now() - since > Lasting;
    };
    EXPECT_TRUE(Within(60, areAgreed)) << testing::PrintToString(words) << "\n" << testing::PrintToString(told);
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
  backend::Process& cid = AddPlayer();
  AwaitLobby(cid);  // before Bob dies, since he is dead for some seconds only
  ann.Say("hurt 9999");
  Enter(cid, "duel");
  Agree({"10002 dead", "10003 alive"});
  Agree({"10002 alive in BodyM2", "10003 alive"});
}

// Bots run about, die and come back all the time, so clients differ for moments. Only lasting differences are wrong.
TEST_F(LooksTest, OfBotsAreTheSameToo) {
  backend::Process &ann = Come("fight Deathmatch"), &bob = Come("fight Deathmatch");
  const auto looks = [](backend::Process& player) {  // what the client tells of each player except the place, by id
    std::map<std::string, std::string> all;
    std::istringstream told(player.Ask("looks"));
    told.ignore(std::string("looks:").size());
    for (std::string look; std::getline(told, look, ';') && look != " ";)
      all[look.substr(0, look.find(' ', 1))] = look.substr(0, look.find(" at "));
    return all;
  };
  const auto isThere = [&](backend::Process& player) { return looks(player).size() == 6; };
  Within(60, [&] { return isThere(ann) && isThere(bob); });
  std::map<std::string, int> wrong;  // how often in a row something was wrong
  const auto isMomentary = [&](const std::string& what, bool isWrong) {
    wrong[what] = isWrong ? wrong[what] + 1 : 0;
    return wrong[what] < 10;
  };
  for (int i = 0; i < 30; ++i) {
    auto seen = looks(ann), others = looks(bob);
    EXPECT_TRUE(isMomentary("count", seen.size() != 6)) << "for whoever comes late a bot has to go first";
    for (const auto& [id, look] : seen) EXPECT_TRUE(isMomentary(id, look != others[id])) << look << "\n" << others[id];
    Wait(0.5);
  }
}

}  // namespace
}  // namespace game
