// Two real clients, each a process of its own, hurt and kill each other over bad connections.
#include "game/foundation/Game.h"
#include "tests/ShortBattles.h"
#include "tests/TestPrograms.h"

namespace game {
namespace {

void Wait(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }

// Until each of them sees so many in the battle, and nobody who can't be hurt yet. Once more a second later: as it begins,
// everybody is put in his place, and safe there.
void AwaitFight(std::ptrdiff_t people, std::initializer_list<backend::Process*> players) {
  const auto isFighting = [people](backend::Process& player) {
    player.Say("lives");
    const std::string told = player.Hear("lives", 5);
    return std::ranges::count(told, ';') == people && told.find("safe") == told.npos;
  };
  for (int round = 0; round < 2; ++round, Wait(1)) {
    for (backend::Process* player : players) {
      for (int tries = 0; !isFighting(*player) && tries < 600; ++tries) Wait(0.1);
    }
  }
}

struct Lives : testing::Test, TestPrograms {
  explicit Lives(std::string content = "build/content") : TestPrograms(std::move(content)) {}

  // What both say of everybody, as soon as they agree and it has these words in it.
  std::string Agreed(const std::string& words, double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto latest = Clock::now() + std::chrono::duration<double>(seconds);
    std::string told[2];
    while (Clock::now() < latest) {
      for (int i = 0; backend::Process & player : players) {
        player.Say("lives");
        told[i++] = player.Hear("lives", 5);
      }
      if (told[0] == told[1] && told[0].find(words) != std::string::npos) return told[0];
      Wait(0.05);
    }
    ADD_FAILURE() << "no " << words << " in\n" << told[0] << "\n" << told[1];
    return "";
  }

  void Meet() {
    for (backend::Process* player : {&ann, &bob}) {
      ASSERT_NE(player->Hear("lobby", 60), "");
      player->Say("duel");
    }
    AwaitFight(2, {&ann, &bob});
  }

  static constexpr double ScoreTime = 5;  // a score that was lost on its way is sent again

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
  bob.Say("hurt 10");  // on its way as he dies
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
  bob.Say("others");
  bob.Hear("others", 5);
  float seen = 0, longest = 0;
  for (const char key : {'w', 'd', 's', 'a', 'w', 'd'}) {
    ann.Say(std::string("hold ") + key);
    Wait(0.7);
    ann.Say(std::string("release ") + key);
    bob.Say("others");
    const std::string told = bob.Hear("others", 5);
    float way = 0, step = 0;
    std::sscanf(told.c_str() + std::min(told.find("walked"), told.size()), "walked %f m, at most %f", &way, &step);
    seen += way;
    longest = std::max(longest, step);
  }
  EXPECT_GT(seen, 4);
  EXPECT_LT(longest, 0.3f) << "three times the usual step";
}

TEST_F(Lives, GoOnWhereTheConnectionBroke) {
  Meet();
  ann.Say("hurt 500");
  Agreed("alive 700+0,", 3);
  secondWay.loss = 1;
  ASSERT_NE(bob.Hear("dialog", 60), "");
  secondWay.loss = 0;
  bob.Say("ok");
  ASSERT_NE(bob.Hear("lobby", 60), "");
  bob.Say("duel");
  Agreed("+0,", 30);  // health may have come back meanwhile, armor doesn't
}

struct LivesOfBots : TemporaryFolder, Lives {
  LivesOfBots() : Lives(LongDeaths(Path())) {}
};

TEST_F(LivesOfBots, GoOnUnderTheNextMaster) {
  for (backend::Process* player : {&ann, &bob}) {
    ASSERT_NE(player->Hear("lobby", 60), "");
    player->Say("fight Deathmatch");
  }
  // Of the four bots, as the second client sees it.
  const auto become = [&](const std::string& word, double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto latest = Clock::now() + std::chrono::duration<double>(seconds);
    std::string told;
    int count = 0;
    while (count != 4 && Clock::now() < latest) {
      bob.Say("lives");
      told = bob.Hear("lives", 5);
      count = 0;
      for (int id = 1001; id < 1005; ++id) count += told.find(" " + std::to_string(id) + " " + word) != told.npos;
    }
    EXPECT_EQ(count, 4) << word << " in " << told;
  };
  AwaitFight(6, {&ann, &bob});
  // Who has just come back is safe for a moment; and who sent much more at once would be thrown out of the room.
  for (int blow = 0; blow < 4; ++blow, Wait(1)) ann.Say("hurt 1500");
  become("dead", 3);
  players.pop_front();
  become("alive", 60);
}

// Everybody's ability are mines.
struct MineContent {
  MineContent() {
    OtherModes(folder.Path(), [](backend::Json&) {});
    const auto file = folder.Path() / "meta/accounts.json";
    backend::Json accounts = backend::Json::parse(*ReadFile(file));
    for (backend::Json& account : accounts) account["pbi"]["aa"] = "MinefieldAbility";
    WriteFile(file, accounts.dump());
  }
  const TemporaryFolder folder;
};
struct Mines : testing::Test, MineContent, TestPrograms {
  Mines() : TestPrograms(folder.Path()) {}

  static auto CountedBy(backend::Process& player) {
    player.Say("things");
    return std::ranges::count(player.Hear("things", 5), ';');
  }
  static bool IsCountedBy(backend::Process& player, std::ptrdiff_t count, int seconds) {
    while (CountedBy(player) != count && seconds-- > 0) Wait(1);
    return seconds >= 0;
  }
};

TEST_F(Mines, LieThereForWhoComesLaterAndNobodyForgetsThem) {
  backend::Process &ann = AddPlayer(), &bob = AddPlayer();
  for (backend::Process* player : {&ann, &bob}) {
    ASSERT_NE(player->Hear("lobby", 60), "");
    player->Say("duel");
  }
  AwaitFight(2, {&ann, &bob});
  const std::ptrdiff_t none = 1;  // but the battle's own
  EXPECT_TRUE(IsCountedBy(ann, none, 60));
  ann.Say("hold e");
  Wait(1);
  ann.Say("release e");
  Wait(3);
  const std::ptrdiff_t mines = CountedBy(ann);
  EXPECT_GT(mines, none);
  EXPECT_TRUE(IsCountedBy(bob, mines, 3));
  backend::Process& cid = AddPlayer();
  ASSERT_NE(cid.Hear("lobby", 60), "");
  cid.Say("duel");
  EXPECT_TRUE(IsCountedBy(cid, mines, 15));
  players.pop_front();
  for (backend::Process* player : {&bob, &cid}) EXPECT_TRUE(IsCountedBy(*player, none, 30));
}

struct Shells : testing::Test, TestPrograms {
  Shells() : TestPrograms("build/content") {}

  // "Shell at 3 0 7"; empty: there is none.
  static std::string SeenBy(backend::Process& player) {
    player.Say("things");
    const std::string things = player.Hear("things", 5);
    const std::size_t shell = things.find("Shell");
    return shell == things.npos ? "" : things.substr(shell, things.find(';', shell) - shell);
  }
};

TEST_F(Shells, LieForWhoComesLaterWhereTheyAre) {
  backend::Process &ann = AddPlayer(), &bob = AddPlayer(), &cid = AddPlayer();
  for (backend::Process* player : {&ann, &bob, &cid}) ASSERT_NE(player->Hear("lobby", 60), "");
  for (backend::Process* player : {&ann, &bob}) player->Say("duel");
  AwaitFight(2, {&ann, &bob});
  std::string seen, there;
  for (int tries = 0; seen.empty() && tries < 5; ++tries) {  // one lies there for some seconds only
    ann.Say("throw");
    Wait(1);
    there = SeenBy(ann);
    EXPECT_NE(there, "");
    cid.Say("duel");
    for (int i = 0; seen != there && i < 25; ++i, Wait(0.2)) seen = SeenBy(cid);
    if (seen.empty()) cid.Say("lobby");
  }
  EXPECT_EQ(seen, there);
}

}  // namespace
}  // namespace game
