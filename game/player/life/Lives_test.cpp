// Two real clients, each a process of its own, hurt and kill each other over bad connections.
#include "game/foundation/Game.h"
#include "tests/Looks.h"
#include "tests/OtherContent.h"
#include "tests/TestPrograms.h"

namespace game {
namespace {

// Waits until each client sees `people` players in the battle, and all of them can be hurt. Checks both again a second
// later, since everybody is put in place and protected as a battle begins.
void AwaitFight(std::ptrdiff_t people, std::initializer_list<backend::Process*> players) {
  const auto isFighting = [people](backend::Process& player) {
    const std::string told = player.Ask("lives");
    return std::ranges::count(told, ';') == people && told.find("safe") == told.npos;
  };
  for (int round = 0; round < 2; ++round, TestPrograms::Wait(1)) {
    for (backend::Process* player : players) TestPrograms::Within(60, [&] { return isFighting(*player); });
  }
}

struct Lives : testing::Test, TestPrograms {
  explicit Lives(std::string content = "build/content") : TestPrograms(std::move(content)) {}

  // What both clients say of all players, as soon as they agree and `words` are in it.
  std::string Agreed(const std::string& words, double seconds) {
    std::string told[2];
    const auto agree = [&] {
      for (int i = 0; backend::Process & player : players) told[i++] = player.Ask("lives");
      return told[0] == told[1] && told[0].find(words) != std::string::npos;
    };
    if (Within(seconds, agree)) return told[0];
    ADD_FAILURE() << "no " << words << " in\n" << told[0] << "\n" << told[1];
    return "";
  }

  void Meet() {
    for (backend::Process* player : {&ann, &bob}) Enter(*player, "duel");
    AwaitFight(2, {&ann, &bob});
  }

  static constexpr double ScoreTime = 5;  // seconds: by then a score that was lost on its way has been sent again

  backend::BadWay firstWay{roomPort}, secondWay{roomPort};
  backend::Process &ann = AddPlayer(firstWay.port), &bob = AddPlayer(secondWay.port);
};

TEST_F(Lives, AreTheSameForBoth) {
  Meet();
  for (int i = 0; i < 5; ++i) ann.Say("hurt 100");
  bob.Say("hurt 150");
  Agreed("alive 1000+50,", 3);
  Agreed("alive 700+0,", 3);
  ann.Say("hurt 700");
  bob.Say("hurt 10");  // the hit is on its way as Bob dies
  Agreed("dead 0+0, killed 0, died 1", 3 + ScoreTime);
  Agreed("killed 1, died 0", ScoreTime);
  Agreed("alive 1000+200, killed 0, died 1", 60);  // a busy machine takes its time
}

TEST_F(Lives, LoseNoHitOverASlowWay) {
  for (backend::BadWay* way : {&firstWay, &secondWay}) way->delayMs = 100;
  Meet();
  for (int hit = 0; hit < 70; ++hit, Wait(0.1)) {
    for (backend::Process* player : {&ann, &bob}) player->Say("hurt 2");
  }
  Agreed("alive 1000+60, killed 0, died 0; 10002 alive 1000+60,", 5);
}

TEST_F(Lives, WalkEvenlyForTheOther) {
  Meet();
  bob.Ask("others");
  float seen = 0;
  int uneven = 0;
  for (const char key : {'w', 'd', 's', 'a', 'w', 'd'}) {
    ann.Say(std::string("hold ") + key);
    Wait(0.7);
    ann.Say(std::string("release ") + key);
    const std::string told = bob.Ask("others");
    float way = 0, step = 0;
    std::sscanf(told.c_str() + std::min(told.find("walked"), told.size()), "walked %f m, at most %f", &way, &step);
    seen += way;
    uneven += step > 0.3f;  // three times the usual step
  }
  EXPECT_GT(seen, 4);
  EXPECT_LE(uneven, 1) << "a busy machine may hold Ann up for a moment";
}

TEST_F(Lives, GoOnWhereTheConnectionBroke) {
  Meet();
  ann.Say("hurt 500");
  Agreed("alive 700+0,", 3);
  secondWay.loss = 1;
  ASSERT_NE(bob.Hear("dialog", 60), "");
  secondWay.loss = 0;
  bob.Say("ok");
  Enter(bob, "duel");
  Agreed("+0,", 30);  // no armor; any health, since that may have come back meanwhile
}

struct LivesOfBots : TemporaryFolder, Lives {
  LivesOfBots() : Lives(LongDeaths(Path(), 10)) {}
};

TEST_F(LivesOfBots, GoOnUnderTheNextMaster) {
  for (backend::Process* player : {&ann, &bob}) Enter(*player, "fight Deathmatch");
  // Waits until all four bots are `word` for the second client.
  const auto become = [&](const std::string& word, double seconds) {
    std::string told;
    const auto haveAll = [&] {
      told = bob.Ask("lives");
      const auto has = [&](int id) { return told.find(" " + std::to_string(id) + " " + word) != told.npos; };
      return has(1001) && has(1002) && has(1003) && has(1004);
    };
    EXPECT_TRUE(Within(seconds, haveAll)) << word << " in " << told;
  };
  AwaitFight(6, {&ann, &bob});
  // Several blows, since a bot that lies dead at the first one may come back right after it. A client that sent much
  // more at once would be thrown out of the room.
  for (int blow = 0; blow < 4; ++blow, Wait(1)) ann.Say("hurt 1500");
  become("dead", 3);
  players.pop_front();
  become("alive", 60);
}

// Content in which everybody's ability is mines.
struct MineContent {
  MineContent() {
    OtherTable(folder.Path(), "accounts", [](backend::Json& accounts) {
      for (backend::Json& account : accounts) account["pbi"]["aa"] = "MinefieldAbility";
    });
  }
  const TemporaryFolder folder;
};
struct Mines : testing::Test, MineContent, TestPrograms {
  Mines() : TestPrograms(folder.Path()) {}

  static auto CountedBy(backend::Process& player) { return std::ranges::count(player.Ask("things"), ';'); }
  static bool IsCountedBy(backend::Process& player, std::ptrdiff_t count, double seconds) {
    return Within(seconds, [&] { return CountedBy(player) == count; });
  }
};

TEST_F(Mines, LieThereForWhoComesLaterAndNobodyForgetsThem) {
  backend::Process &ann = AddPlayer(), &bob = AddPlayer(), &cid = AddPlayer();
  for (backend::Process* player : {&ann, &bob}) Enter(*player, "duel");
  AwaitFight(2, {&ann, &bob});
  const std::ptrdiff_t none = 1;  // things in the room without any mine: the battle's mode controller
  EXPECT_TRUE(IsCountedBy(ann, none, 60));
  ann.Say("hold e");
  Wait(1);
  ann.Say("release e");
  EXPECT_TRUE(Within(30, [&] { return CountedBy(ann) > none; }));
  Wait(3);
  const std::ptrdiff_t mines = CountedBy(ann);
  EXPECT_GT(mines, none);
  EXPECT_TRUE(IsCountedBy(bob, mines, 3));
  Enter(cid, "duel");
  EXPECT_TRUE(IsCountedBy(cid, mines, 15));
  players.pop_front();
  for (backend::Process* player : {&bob, &cid}) EXPECT_TRUE(IsCountedBy(*player, none, 30));
}

struct Shells : testing::Test, TestPrograms {
  Shells() : TestPrograms("build/content") {}

  // The thrown shell that the client sees, as "Shell at 3.1 0.2 7.0"; empty: it sees none.
  static std::string SeenBy(backend::Process& player) {
    const std::string things = player.Ask("things");
    const std::size_t shell = things.find("Shell");
    return shell == things.npos ? "" : things.substr(shell, things.find(';', shell) - shell);
  }
};

TEST_F(Shells, LieForWhoComesLaterWhereTheyAre) {
  backend::Process &ann = AddPlayer(), &bob = AddPlayer(), &cid = AddPlayer();
  for (backend::Process* player : {&ann, &bob}) Enter(*player, "duel");
  AwaitFight(2, {&ann, &bob});
  std::string seen, there;
  for (int tries = 0; seen.empty() && tries < 5; ++tries) {  // a shell lies there for some seconds only
    AwaitLobby(cid);
    ann.Say("throw");
    EXPECT_TRUE(Within(5, [&] { return !SeenBy(ann).empty(); }));
    Wait(1);
    cid.Say("duel");
    Within(5, [&] {
      there = SeenBy(ann);
      seen = SeenBy(cid);
      return !seen.empty() && Looks::AreAlike(seen, there);
    });
    if (seen.empty()) cid.Say("lobby");
  }
  EXPECT_TRUE(!seen.empty() && Looks::AreAlike(seen, there)) << seen << ", not " << there;
}

}  // namespace
}  // namespace game
