// Combos and results by their rules alone, without a battle.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/testing/TestScene.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/RespawnController.h"
#include "game/battle/objectives/Influence.h"
#include "game/battle/objectives/WagonMotion.h"
#include "game/battle/score/ComboController.h"
#include "game/battle/score/IPointsController.h"
#include "game/foundation/tools/Format.h"

namespace game {
namespace {

struct Combos : testing::Test {
  Combos() { combos.Init(table, GameModeType::Deathmatch); }
  std::string For(const KillCircumstances& kill) {
    std::string names;
    for (const ComboInfo& combo : combos.ForKill(kill)) names += std::string(EnumName(combo.trigger)) + " ";
    return names;
  }

  TestScene scene{"[]", "build/content"};
  const ComboContainer& table = *Resources::Load<ComboContainer>("Data/ComboContainer");
  ComboController combos;
};

TEST_F(Combos, OfEachTypeTheBestCounts) {
  const auto weapon = WeaponType::Rifle;
  EXPECT_EQ(For({.weapon = weapon, .streak = 1, .killTimes = {7}}), "Kill ");
  EXPECT_EQ(For({.weapon = weapon, .streak = 1, .killTimes = {7}, .isHeadshot = true, .isFirstBlood = true}),
            "FirstBlood Headshot ");
  EXPECT_EQ(For({.weapon = weapon, .damage = 699, .streak = 1, .killTimes = {7}}), "Kill ");
  EXPECT_EQ(For({.weapon = weapon, .damage = 700, .streak = 1, .killTimes = {7}}), "Brutality ");
  EXPECT_EQ(For({.weapon = WeaponType::Melee, .streak = 3, .killTimes = {0, 3, 20}}), "SerialKiller BrutalMurder ");
  EXPECT_EQ(For({.weapon = weapon, .streak = 4, .killTimes = {0, 3, 20, 21}}), "DoubleKill Kill ");
  EXPECT_EQ(For({.weapon = {}, .streak = 1, .killTimes = {7}, .isRevenge = true}), "Revenge ");
  EXPECT_EQ(For({.weapon = weapon, .streak = 1, .killTimes = {7}, .isLastInEnemyZone = true}), "Kill ")
      << "there are no points in this mode";
}

TEST_F(Combos, EachSeriesIsPraisedOnce) {
  std::string inLongLife, atOnce;
  for (int kill = 1; kill <= 12; ++kill)
    inLongLife += For({.weapon = WeaponType::Rifle, .streak = kill, .killTimes = {100.0 * kill}}) + "/ ";
  std::vector<double> times;
  for (int kill = 1; kill <= 5; ++kill) {
    times.push_back(kill);
    atOnce += For({.weapon = WeaponType::Grenade, .streak = 20, .killTimes = times}) + "/ ";
  }
  EXPECT_EQ(inLongLife,
            "Kill / Kill / SerialKiller Kill / Kill / Unstoppable Kill / Kill / Kill / Kill / Kill / Legendary Kill / "
            "Kill / Kill / ");
  EXPECT_EQ(atOnce,
            "GrenadeKill / GrenadeKill DoubleKill / TripleKill GrenadeKill / MegaKill GrenadeKill / GrenadeKill / ");
}

TEST_F(Combos, WhoTakesAPointIsPraisedForThat) {
  combos.Init(table, GameModeType::TeamDeathmatchTakePoint);
  ASSERT_EQ(combos.ForCapture().size(), 1u);
  EXPECT_EQ(combos.ForCapture().front().trigger, ComboType::Capture);
  const auto weapon = WeaponType::Rifle;
  EXPECT_EQ(For({.weapon = weapon, .streak = 1, .killTimes = {7}, .isLastInEnemyZone = true}), "Defense Kill ");
  EXPECT_EQ(For({.weapon = weapon, .streak = 1, .killTimes = {7}, .isLastInFriendZone = true}), "PointContested Kill ");
}

TEST_F(Combos, HelpCountsWithinItsTime) {
  const auto help = [&](std::vector<RecordedHit> hits) {
    const ComboInfo* combo = combos.CheckAssistCombo(hits, 100);
    return combo ? EnumName(combo->trigger) : "";
  };
  EXPECT_EQ(help({{99, 0.1f}, {99, 0.1f}}), "Assist");
  EXPECT_EQ(help({{99, 0.1f}, {70, 0.1f}}), "");
  EXPECT_EQ(help({{80, 0.3f}, {99, 0.2f}}), "CriticalAssist");
}

TEST_F(Combos, WhoIsOnARollCanBeBroken) {
  EXPECT_FALSE(combos.CheckCombobreaker(1, 1));
  EXPECT_TRUE(combos.CheckCombobreaker(2, 100)) << "a third kill would have been a series";
  For({.weapon = WeaponType::Rifle, .streak = 1, .killTimes = {1, 2}});
  EXPECT_TRUE(combos.CheckCombobreaker(1, 5));
  EXPECT_FALSE(combos.CheckCombobreaker(1, 6));
}

struct Standing {
  Team team;
  int points, kills = 0;
};

// The winning team, and the local player's result.
std::pair<Team, BattleFinishedData::MatchResult> Judge(GameModeType mode, int blue, int red,
                                                       const std::vector<Standing>& players) {
  BattleFinishedData data;
  data.Mode = mode;
  data.isLocalTeamBlue = players.front().team == Team::blue;
  for (const Standing& player : players) {
    data.AllPlayers.push_back({.Scores = {{ScoreType::Points, player.points},
                                          {ScoreType::Kills, player.kills},
                                          {ScoreType::Assists, 0},
                                          {ScoreType::Deaths, 0}},
                               .Team = player.team,
                               .IsLocalPlayer = &player == &players.front()});
  }
  data.Judge(blue, red);
  return {data.WinnerTeam, data.Result};
}

TEST(Result, IsTheLocalPlayers) {
  const TestScene scene("[]", "build/content");
  using enum GameModeType;
  using enum BattleFinishedData::MatchResult;
  constexpr Team red = Team::red, blue = Team::blue;
  const struct {
    GameModeType mode;
    int blue, red;
    std::vector<Standing> players;  // the first is the local player
    BattleFinishedData::MatchResult result;
    Team winner;
  } cases[] = {
      {Deathmatch, 0, 0, {{red, 20}, {red, 10}}, Win, Team::none},
      {Deathmatch, 0, 0, {{red, 10, 3}, {red, 10, 3}}, Draw, Team::none},
      {Deathmatch, 0, 0, {{red, 3}}, Draw, Team::none},
      {Deathmatch, 0, 0, {{red, 0}}, Fail, Team::none},
      {TeamDeathmatch, 30, 25, {{red, 20}, {blue, 10}}, Fail, blue},
      {TeamDeathmatch, 20, 20, {{red, 20}, {blue, 10}}, Draw, Team::none},
      {TeamWagonCapture, 1, 0, {{blue, 0}, {red, 10}}, Win, blue},
      {Test, 0, 0, {{red, 20}, {red, 10}}, Draw, Team::none},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Judge(c.mode, c.blue, c.red, c.players), std::pair(c.winner, c.result))
        << EnumName(c.mode) << " " << c.blue << ":" << c.red;
  }
}

TEST(Table, HasWhoDidMoreAboveOthers) {
  const std::vector upwards{RankOf(/*points=*/1, /*kills=*/9, /*assists=*/9, /*deaths=*/0), RankOf(2, 0, 9, 0),
                            RankOf(2, 1, 0, 0), RankOf(2, 1, 1, 9), RankOf(2, 1, 1, 8)};
  EXPECT_TRUE(std::ranges::is_sorted(upwards));
}

TEST(ControlPoints, AreLostBeforeTheyAreTaken) {
  const ControlPointContainer rules;
  Influence influence{.team = Team::red, .value = 1};
  const auto after = [&](Team alone, bool hasOwner, float seconds) {
    influence.Affect(alone, hasOwner, rules, seconds);
    return std::pair(influence.team, influence.value);
  };
  EXPECT_EQ(after(Team::blue, true, 1.5f), std::pair(Team::red, 0.5f));
  EXPECT_EQ(after(Team::none, true, 1.5f), std::pair(Team::red, 1.0f)) << "left alone it stays with its owner";
  EXPECT_EQ(after(Team::blue, true, 3), std::pair(Team::blue, 0.0f));
  EXPECT_EQ(after(Team::blue, false, 1.5f), std::pair(Team::blue, 0.5f));
  EXPECT_EQ(after(Team::none, false, 1.5f), std::pair(Team::none, 0.0f));
}

TEST(Payload, GoesWithItsAttackersAlone) {
  WagonContainer rules;
  rules.acceleration = rules.braking = 100;
  WagonMotion wagon;
  const auto after = [&](int blue, int red, bool isPushed, float seconds) {
    for (float passed = 0; passed < seconds; passed += 0.25f) {
      wagon.Advance({.red = red, .blue = blue}, isPushed, rules, 0.25f);
    }
    return std::round(wagon.distance);
  };
  EXPECT_EQ(after(1, 1, true, 10), 0);
  EXPECT_FALSE(wagon.Captured());
  EXPECT_EQ(after(1, 0, true, 0.5f), 0);
  EXPECT_TRUE(wagon.Captured()) << "it takes a moment until it can be moved";
  EXPECT_EQ(after(1, 0, true, 2), 10);
  EXPECT_EQ(after(1, 0, false, 2), 10) << "too far away to push";
  EXPECT_EQ(after(1, 1, true, 2), 10);
  EXPECT_EQ(after(0, 0, false, 4.75f), 10);
  EXPECT_EQ(after(0, 0, false, 1), 5) << "nobody wants it any more";
  const float there = after(1, 0, true, 2);
  EXPECT_EQ(after(0, 0, false, 4), there) << "it waits each time";
  rules.addSpeed = {0, 1, 2};
  const float far = after(3, 0, true, 2);
  EXPECT_GT(far - there, 10) << "three are quicker";
  rules.acceleration = 1;
  EXPECT_EQ(after(1, 1, true, 2), far) << "it stops sooner than it gets going";
}

TEST(Respawn, IsOutOfSightAndNotInsideAnybody) {
  TestScene scene("[]", "build/content");
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.Add<BoxCollider>().size = {1, 10, 10};
  std::vector<Ref<RespawnController>> places;
  for (const float x : {-5.0f, 3.0f, 5.0f, 20.0f}) {
    places.push_back(scene.Add<RespawnController>());
    places.back()->Object().SetPosition({x, 0, 0});
  }
  const auto chosen = [&](std::vector<Vec3> players, std::vector<Vec3> opponents) {
    return ChooseRespawn(places, players, opponents)->Object().Position().x;
  };
  EXPECT_EQ(chosen({{3, 0, 1}, {5, 0, 1.4999f}, {20, 0, 0}}, {{20, 0, 0}}), -5) << "behind the wall";
  EXPECT_EQ(chosen({}, {{10, 0, 0}}), -5) << "the only one that is out of sight";
  EXPECT_EQ(chosen({{-5, 0, 0}, {3, 0, 0}, {20, 0, 0}}, {{30, 0, 0}}), 5) << "seen, but free";
  EXPECT_EQ(chosen({{-5, 0, 0}}, {{10, 0, 0}}), 20) << "the farthest of those that are seen";
  EXPECT_EQ(chosen({{-5, 0, 0}, {3, 0, 0}, {5, 0, 0}, {20, 0, 0}}, {}), -5) << "crowded everywhere";
}

TEST(BattleManagers, ComeInTheirOrder) {
  TestScene scene;
  for (const char* name : {"First", "Second"})
    TestScene::Put(std::string(name) + ".prefab", Format(R"({"name": "{0}"})", name));
  TestScene::Put("Managers.prefab", R"({ "components": { "BattleManagersInitializer": { "managers": [
      { "prio": 2, "manager": "template:Second" }, { "prio": 1, "manager": "template:First" }] } } })");
  const Ref<SceneObject> managers = SceneObject::Copy(*Resources::Load<SceneObject>("Managers"));
  scene.Frames();
  const Ref<SceneObject> first = Scenes::FindNamed("First"), second = Scenes::FindNamed("Second");
  ASSERT_TRUE(first && second);
  EXPECT_LT(first->Id(), second->Id());
  EXPECT_FALSE(managers);
}

}  // namespace
}  // namespace game
