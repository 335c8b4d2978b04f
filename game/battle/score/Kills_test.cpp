// What a kill is worth, and to whom.
#include <unordered_map>

#include "game/battle/Objectives.h"
#include "game/battle/score/IKillsController.h"
#include "game/battle/score/PointsController.h"
#include "game/foundation/tools/Format.h"
#include "game/player/Claims.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct Kills : testing::Test {
  Kills() {
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent}) {
      const auto note = [this, player] {
        const StatPlayer& row = player->PointsController()->StatInfo();
        table[player] = Format("{0} points, {1} kills, {2} deaths", row.points, int(row.kills), int(row.deaths));
      };
      note();
      player->PointsController()->FieldsChanged += note;
    }
  }
  // Sends the report of a kill as the victim's client does. My own death is reported by the opponent's client: that is
  // a lie, since only my client decides about me.
  void Report(const TestPlayer& killer, const TestPlayer& victim, const std::vector<AssistData>& helpers = {},
              int attack = 0, WeaponSlotType weapon = WeaponSlotType::MainPrimary, int damage = 50) {
    const PlayerKilledData report{.KillerId = killer.View()->netId,
                                  .VictimId = victim.View()->netId,
                                  .AttackInfo = static_cast<std::uint8_t>(attack),
                                  .WeaponSlot = weapon,
                                  .HpFromMax = damage,
                                  .Assistants = helpers};
    TestPeer& client = &victim == battle.mate.Get() ? battle.matesClient : battle.room.other;
    client.Call(killer.View()->netId, To::Others, "KillPlayerRPC", {report.Serialize()});
    battle.scene.Frames(3);
  }
  // The player's row, as the table last heard of it.
  std::string Score(TestPlayer& player) const { return table.at(player); }

  // Lets the player's client claim `points`. Returns the points that the player then has on this client.
  static int Claim(const TestPlayer& player, std::int16_t points) {
    ByteWriter state;
    state.Put(points), state.Put(std::int32_t{0}), state.Put(std::uint8_t{0});
    ByteReader reader(state.Written());
    player.Object().Find<PointsController>()->ReadState(reader);
    return player.PointsController()->StatInfo().points;
  }

  std::unordered_map<Ref<TestPlayer>, std::string> table;
  TestBattle battle{R"("PointsController": {}, "KillsController": {}, "PlayerPointCaptureController": {})"};
};

TEST_F(Kills, AreCreditedByTheVictimsClientOnly) {
  Report(*battle.me, *battle.opponent);
  EXPECT_EQ(Score(*battle.me), "10 points, 1 kills, 0 deaths");
  EXPECT_TRUE(battle.mode.hasFirstKill);
  EXPECT_EQ(battle.me->KillsController()->GetPlayerKills(*battle.me, *battle.opponent), 1);
  Report(*battle.opponent, *battle.me);  // a lie: I am alive
  Report(*battle.me, *battle.me);
  EXPECT_EQ(Score(*battle.me), "10 points, 1 kills, 0 deaths");
  EXPECT_EQ(Score(*battle.opponent), "0 points, 0 kills, 0 deaths") << "that is for its client to count";
}

TEST_F(Kills, OfOneselfAreCreditedToWhoeverHelped) {
  int helped = 0;
  for (const auto& [help, score] : {std::pair(ComboType::CriticalAssist, "7 points, 0 kills, 0 deaths"),
                                    {ComboType::Assist, "11 points, 0 kills, 0 deaths"}}) {
    Report(*battle.opponent, *battle.opponent, {{battle.me->View()->netId, std::uint8_t(help)}});
    EXPECT_EQ(Score(*battle.me), score);
    EXPECT_EQ(battle.me->PointsController()->StatInfo().assists, ++helped);
    battle.scene.Run(20);
  }
}

TEST_F(Kills, AreToldByWhoDied) {
  battle.me->KillsController()->SendKill({.Killer = battle.opponent, .Victim = battle.me}, 70);
  EXPECT_EQ(Score(*battle.me), "0 points, 0 kills, 1 deaths");
  const std::string heard = battle.room.Heard();
  EXPECT_NE(heard.find("KillPlayerRPC"), std::string::npos) << heard;

  Report(*battle.me, *battle.opponent);  // revenge
  EXPECT_EQ(Score(*battle.me), "15 points, 1 kills, 1 deaths");
  Report(*battle.me, *battle.opponent);
  EXPECT_EQ(Score(*battle.me), "30 points, 2 kills, 1 deaths") << "a double kill, and no revenge";
  battle.me->KillsController()->SendKill({.Killer = battle.opponent, .Victim = battle.me}, 70);
  battle.scene.Run(20);
  Report(*battle.me, *battle.opponent);
  EXPECT_EQ(Score(*battle.me), "45 points, 3 kills, 2 deaths") << "each life begins its own series";
}

TEST_F(Kills, DrawFirstBloodOnce) {
  battle.opponent->isBot = true;  // the killer is a bot of this client, so the report comes back here, too
  std::string told;
  battle.me->KillsController()->PlayerKilled += [&](const PlayerKilledData& report) {
    told += report.AttackInfo & PlayerKilledData::FirstBlood ? "first " : "next ";
  };
  for (int death = 0; death < 2; ++death, battle.scene.Run(20))
    battle.me->KillsController()->SendKill({.Killer = battle.opponent, .Victim = battle.me}, 70);
  EXPECT_EQ(told, "first next ");
}

TEST_F(Kills, ArePraisedForWhatTheyWere) {
  using Told = PlayerKilledData;
  std::vector<ComboInfo> praised;
  battle.me->KillsController()->ComboInfoCalculated += [&](const std::vector<ComboInfo>& all) { praised = all; };
  Ref<TestPlayer> victim = battle.opponent;  // two victims take turns: three kills of one would count as Domination
  for (const auto& [attack, deed] : {std::pair(Told::Headshot, ComboType::Headshot),
                                     {Told::King, ComboType::KingSlayer},
                                     {Told::FirstBlood, ComboType::FirstBlood},
                                     {Told::ComboBreaker, ComboType::Combobreaker}}) {
    Report(*battle.me, *std::exchange(victim, victim == battle.mate ? battle.opponent : battle.mate), {}, attack);
    EXPECT_EQ(std::ranges::count(praised, deed, &ComboInfo::trigger), 1) << EnumName(deed);
    battle.scene.Run(20);
  }
  Report(*battle.me, *victim, {}, 0, WeaponSlotType::MainPrimary, /*damage=*/700);
  EXPECT_EQ(std::ranges::count(praised, ComboType::Brutality, &ComboInfo::trigger), 1);
}

TEST_F(Kills, AreToldWithWhatTheyWere) {
  using Told = PlayerKilledData;
  battle.opponent->isBot = true;  // the killer is a bot of this client, so the report comes back here, too
  Told told;
  battle.me->KillsController()->PlayerKilled += [&](const Told& report) { told = report; };
  for (const bool isOnARoll : {false, true}) {
    for (int kills = isOnARoll ? 2 : 0; kills > 0; --kills) Report(*battle.me, *battle.mate);
    battle.me->KillsController()->SendKill(
        {.Killer = battle.opponent, .Victim = battle.me, .KillData = {.isHead = !isOnARoll}}, 700);
    EXPECT_EQ(told.HpFromMax, 700);
    EXPECT_EQ(told.AttackInfo & ~Told::FirstBlood, int(isOnARoll ? Told::ComboBreaker : Told::Headshot));
    battle.scene.Run(20);
  }
}

TEST_F(Kills, ArePraisedAtAPointAndSoIsWhoTakesIt) {
  battle.ChangeMode(GameModeType::TeamDeathmatchTakePoint);
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
  battle.scene.Frames(2);
  auto& kills = dynamic_cast<PlayerComponent&>(*battle.me->KillsController());
  kills.StartRoutine(kills.InitializationImpl());  // again, now that the map has control points
  kills.OnPlayerInitialized();
  std::string praised;
  battle.me->KillsController()->ComboInfoCalculated += [&](const std::vector<ComboInfo>& all) {
    for (const ComboInfo& combo : all) praised += std::string(EnumName(combo.trigger)) + " ";
  };
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) player->Object().SetPosition(Vec3(99));
  const auto points = FindController<IControlPointCollection>()->ControlPoints();
  for (const Ref<TestPlayer>& taker : {battle.mate, battle.me}) {
    taker->Object().SetPosition(points.at(taker == battle.me ? 1 : 0)->Position());
    battle.scene.Run(5);
    EXPECT_EQ(praised, taker == battle.me ? "Capture " : "");
  }
  for (const auto attack : {PlayerKilledData::LastInEnemyZone, PlayerKilledData::LastInFriendZone}) {
    Report(*battle.me, *battle.opponent, {}, attack);
    battle.scene.Run(6);
  }
  EXPECT_EQ(praised, "Capture Defense Kill PointContested Kill ");
}

TEST_F(Kills, CountWithWhateverOneCarries) {
  using enum WeaponSlotType;
  std::string praised;
  battle.me->KillsController()->ComboInfoCalculated += [&](const std::vector<ComboInfo>& all) {
    for (const ComboInfo& combo : all) praised += std::string(EnumName(combo.trigger)) + " ";
  };
  for (const WeaponSlotType weapon : {MainPrimary, MainSecondary, Melee, Ability}) {
    Report(*battle.me, weapon < Melee ? *battle.opponent : *battle.mate, {}, 0, weapon);
    battle.scene.Run(20);
  }
  EXPECT_EQ(praised, "Kill Kill SerialKiller BrutalMurder GrenadeKill ");
  EXPECT_EQ(Score(*battle.me), "60 points, 4 kills, 0 deaths");
}

TEST_F(Kills, DominateWhomOneDefeatsAgainAndAgain) {
  std::string dominated;
  battle.me->KillsController()->ComboInfoCalculated += [&](const std::vector<ComboInfo>& combos) {
    dominated += std::ranges::count(combos, ComboType::Domination, &ComboInfo::trigger) ? "yes " : "no ";
  };
  for (const Ref<TestPlayer>& victim : {battle.opponent, battle.mate, battle.opponent, battle.opponent}) {
    Report(*battle.me, *victim);
    battle.scene.Run(20);
  }
  EXPECT_EQ(dominated, "no no no yes ");
}

TEST_F(Kills, AreWorthMoreOfWhoLedOrWasLastInAPoint) {
  using Told = PlayerKilledData;
  battle.opponent->isBot = true;  // the killer is a bot of this client, so the report comes back here, too
  battle.ChangeMode(GameModeType::TeamDeathmatchTakePoint);
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
  battle.scene.Frames(2);
  const Ref<IControlPoint> point = FindController<IControlPointCollection>()->ControlPoints().front();
  int told = 0;
  battle.me->KillsController()->PlayerKilled += [&](const Told& report) {
    told = report.AttackInfo;
    ASSERT_EQ(report.Assistants.size(), 1u);
    EXPECT_EQ(report.Assistants[0].AssistantId, battle.mate->View()->netId) << "not who has done it, nor oneself";
  };
  const struct {
    Team owner;
    Ref<TestPlayer> leader;
    int told;
    bool isAlone = true;
  } cases[] = {{Team::blue, battle.me, Told::LastInFriendZone | Told::King},
               {Team::red, battle.opponent, Told::LastInEnemyZone},
               {Team::red, battle.opponent, 0, /*isAlone=*/false}};
  for (int scratch = 0; scratch < 40; ++scratch)  // real help must still count after so many scratches
    battle.me->KillsController()->AddDamagePlayer(*battle.mate, 0.001f);
  for (const auto& c : cases) {
    battle.me->Object().SetPosition(point->Position());
    if (!c.isAlone) battle.mate->Object().SetPosition(point->Position());
    battle.scene.Run(1.1);  // until the point has counted who is there
    ByteWriter state;
    state.Put(c.owner, 1.0f, c.owner);
    ByteReader owned(state.Written());
    dynamic_cast<NetState&>(*point).ReadState(owned);
    for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) {
      StatPlayer& row = player->PointsController()->StatInfo();
      row.kills = 3;
      row.position = player == c.leader ? 1 : 2;
    }
    for (const Ref<TestPlayer>& player : {battle.mate, battle.opponent, battle.me})
      battle.me->KillsController()->AddDamagePlayer(*player, 0.5f);
    battle.me->KillsController()->SendKill({.Killer = battle.opponent, .Victim = battle.me}, 70);
    EXPECT_EQ(told & ~Told::FirstBlood, c.told) << EnumName(c.owner);
    battle.scene.Run(20);
  }
}

TEST_F(Kills, AreThereAgainWhenTheConnectionIs) {
  battle.me->KillsController()->SendKill({.Killer = battle.opponent, .Victim = battle.me}, 70);
  for (int i = 0; i < 2; ++i) Report(*battle.me, *battle.opponent);
  const std::string before = Score(*battle.me);
  LocalPlayerSnapshot saved;
  const auto points = battle.me->Object().Find<PointsController>();
  points->AddStat(&StatPlayer::assists);
  points->Save(saved);
  points->Restore({});
  EXPECT_EQ(Score(*battle.me), "0 points, 0 kills, 0 deaths");
  points->Restore(saved);
  EXPECT_EQ(Score(*battle.me), before);
  EXPECT_EQ(points->StatInfo().assists, 1);
}

TEST_F(Kills, OfOthersAreAsTheySay) {
  ByteWriter state;
  state.Put(std::int16_t{0}, /*kills=*/std::uint8_t{3}, /*deaths=*/std::uint8_t{2}, /*assists=*/std::uint8_t{1},
            /*ping=*/std::int16_t{50});
  ByteReader reader(state.Written());
  battle.opponent->Object().Find<PointsController>()->ReadState(reader);
  EXPECT_EQ(Score(*battle.opponent), "0 points, 3 kills, 2 deaths");
  EXPECT_EQ(battle.opponent->PointsController()->StatInfo().assists, 1);
}

TEST_F(Kills, StandBesideTheConnection) {
  Servers::Between() = {.delay = 0.06};
  const auto told = [&] {
    ByteWriter state;
    battle.me->Object().Find<PointsController>()->WriteState(state);
    return battle.me->PointsController()->StatInfo().ping;
  };
  EXPECT_TRUE(battle.scene.RunUntil([&] { return told() >= 60; }, 30)) << told();
}

TEST_F(Kills, AloneBringPoints) {
  const auto claim = [&](std::int16_t points) { return Claim(*battle.opponent, points); };
  EXPECT_EQ(claim(20), 0);
  const std::int32_t his = battle.opponent->View()->netId;
  NoteKill({.KillerId = battle.me->View()->netId, .VictimId = his, .Assistants = {{his, 0}}});
  EXPECT_EQ(claim(20), 0) << "for his own death";
  NoteKill({.KillerId = his, .VictimId = battle.me->View()->netId, .Assistants = {{his, 0}}});
  EXPECT_EQ(claim(200), 0) << "more than a kill is worth";
  EXPECT_EQ(claim(20), 20);
  EXPECT_EQ(claim(-30000), 20) << "nobody has less than none";
}

TEST_F(Kills, ArentTheOnlyWayToPoints) {
  PointsController& points = *battle.me->Object().Find<PointsController>();
  points.AddPoints(5);
  EXPECT_EQ(Score(*battle.me), "0 points, 0 kills, 0 deaths") << "more than kills have brought";
  Report(*battle.me, *battle.opponent);
  points.AddPoints(5);
  EXPECT_EQ(Score(*battle.me), "15 points, 1 kills, 0 deaths");
  battle.room.other.Call(battle.me->View()->netId, To::All, "UpdatePoints", {std::int16_t{5}});
  battle.scene.Frames(3);
  EXPECT_EQ(Score(*battle.me), "15 points, 1 kills, 0 deaths") << "another guest doesn't give any";
}

// Clients that came while the player was away know its points, too.
TEST_F(Kills, StayWithWhoComesBack) {
  const auto most = static_cast<std::int16_t>(battle.hub.GetComboInfo().MostForKill());
  const auto twice = static_cast<std::int16_t>(2 * most);
  NoteKill({.KillerId = battle.opponent->View()->netId, .VictimId = battle.me->View()->netId});
  EXPECT_EQ(Claim(*battle.opponent, twice), 0);
  battle.opponent->Object().Find<PointsController>()->OnDestroy();
  const std::string heard = battle.room.Heard();
  EXPECT_NE(heard.find("Room #1"), std::string::npos) << heard;
  EXPECT_EQ(Claim(*battle.opponent, twice), twice);
}

}  // namespace
}  // namespace game
