#include "game/battle/PlaceChoice.h"

#include <unordered_set>

#include "game/session/room/PhotonTransformViewCustom.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct EachPlace : testing::TestWithParam<GameModeType> {
  EachPlace() {
    battle.ChangeMode(GetParam());
    SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Foundry"));
    battle.scene.Frames(2);
  }
  static Ref<RespawnController> Choose(const Ref<TestPlayer>& who) { return ChoosePlace(*who->model); }
  RespawnsCollection::Places PlacesOf(const Ref<TestPlayer>& who) const {
    return FindController<RespawnsCollection>()->For(*who->model, GetParam());
  }
  // Makes my team-mate a bot, which waits for the battle to begin.
  TestPlayer& AwaitAsBot() {
    battle.mode.hasStarted = false;
    battle.mate->isBot = true;
    battle.mate->model->IsPlayer = false;
    return *battle.mate;
  }
  void LetOpponentSee(const RespawnController& seen) {
    battle.opponent->Object().SetPosition(seen.Object().Position() + seen.Object().Forward() * 3.0f);
    SayWhereHeIs(*battle.opponent);
  }
  static void SayWhereHeIs(TestPlayer& player) {
    ByteWriter state;
    player.Object().Find<PhotonTransformViewCustom>()->WriteState(state);
    Say(player, state);
  }
  static void ComeBack(TestPlayer& player, const RespawnController& place) {
    ByteWriter alive;
    place.SpawnPlayer(player.Object());
    player.Object().Find<PhotonTransformViewCustom>()->WriteState(alive);
    Die(player), Say(player, alive);
  }
  static void Die(TestPlayer& player) {
    ByteWriter dead;
    dead.Put(false);
    Say(player, dead);
  }
  static void Say(TestPlayer& player, const ByteWriter& state) {
    ByteReader told(state.Written());
    player.Object().Find<PhotonTransformViewCustom>()->ReadState(told);
  }

  TestBattle battle;
};

TEST_P(EachPlace, IsOnePersonsWhoeverHasHeardThatAnotherOneLeft) {
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent, battle.mate}) player->isDead = true;
  battle.opponent->model->Team = battle.mate->model->Team;
  const std::unordered_set chosen{Choose(battle.me), Choose(battle.opponent)};
  EXPECT_FALSE(chosen.contains(Choose(battle.mate)));
  battle.room.other.Leave();
  battle.scene.Frames(8);
  ASSERT_FALSE(battle.opponent);
  EXPECT_FALSE(chosen.contains(Choose(battle.mate)));
  EXPECT_EQ(chosen.size(), 2u);
}

TEST_P(EachPlace, IsAnotherOneIfALivingOpponentSeesIt) {
  const Ref<RespawnController> usual = Choose(battle.me);
  LetOpponentSee(*usual);
  for (const bool isDead : {false, true}) {
    battle.opponent->isDead = isDead;
    EXPECT_EQ(Choose(battle.me) == usual, isDead);
  }
}

TEST_P(EachPlace, IsAnotherOneInAnotherLife) {
  std::unordered_set<Ref<RespawnController>> chosen;
  for (const float left : {300.0f, 250.0f, 200.0f, 150.0f, 100.0f, 50.0f}) {
    battle.mode.timeToEnd = left;
    chosen.insert(Choose(battle.me));
  }
  EXPECT_GT(chosen.size(), 1u) << "or opponents would wait there";
}

TEST_P(EachPlace, MayBeATeamsWhereThereAreNone) {
  RespawnsCollection::Places own = PlacesOf(battle.me);
  const Ref<RespawnController> last = own.back();
  own.pop_back();
  for (const Ref<RespawnController>& place : own) place->Object().DestroyNow();
  LetOpponentSee(*last);
  EXPECT_EQ(Choose(battle.me) == last, HasTeams());
}

TEST_P(EachPlace, IsLeftByBotsBeforeTheBattleWhenSomebodyComes) {
  TestPlayer& bot = AwaitAsBot();
  Choose(battle.me)->SpawnPlayer(battle.me->Object());
  const auto hasToLeave = [&](const Ref<RespawnController>& place) {
    place->SpawnPlayer(bot.Object());
    const Ref<RespawnController> other = ChooseToGiveWay(*bot.model);
    if (other) other->SpawnPlayer(bot.Object());
    EXPECT_FALSE(ChooseToGiveWay(*bot.model)) << "once";
    return bool(other);
  };
  // The bot leaves my place, and in a battle without teams also the places that the two others will take.
  EXPECT_EQ(std::ranges::count_if(PlacesOf(battle.mate), hasToLeave), HasTeams() ? 1 : 3);
  battle.mode.hasStarted = true;
  EXPECT_EQ(std::ranges::count_if(PlacesOf(battle.mate), hasToLeave), 1);
}

TEST_P(EachPlace, IsLeftByBotsAlsoIfSomebodyComesToItBecauseHisOwnIsSeen) {
  TestPlayer& bot = AwaitAsBot();
  battle.me->isDead = true;
  LetOpponentSee(*Choose(battle.me));
  Choose(battle.me)->SpawnPlayer(bot.Object());
  EXPECT_TRUE(ChooseToGiveWay(*bot.model));
}

TEST_P(EachPlace, IsKeptFreeForWhoComesEvenIfAllAreSeen) {
  AwaitAsBot();
  battle.me->isDead = true;
  const Ref<RespawnController> mine = Choose(battle.me);
  RespawnsCollection::Places left = PlacesOf(battle.mate);
  std::erase(left, mine);
  left.resize(2);
  for (const Ref<RespawnController>& place : RespawnsCollection::Places(FindController<RespawnsCollection>()->All()))
    if (place != mine && std::ranges::find(left, place) == left.end()) place->Object().DestroyNow();
  for (const Ref<RespawnController>& seenFrom : left) {
    seenFrom->SpawnPlayer(battle.opponent->Object());
    EXPECT_NE(Choose(battle.mate), mine);
  }
}

TEST_P(EachPlace, IsRatherOneWhereADeadOneMayComeThanBeforeAnOpponent) {
  battle.me->isDead = true;
  const Ref<RespawnController> mine = Choose(battle.me);
  RespawnsCollection::Places others = PlacesOf(battle.mate);
  std::erase(others, mine);
  const Ref<RespawnController> seen = *std::ranges::max_element(others, {}, [&](const auto& place) {
    return glm::distance(place->Object().Position(), mine->Object().Position());
  });
  for (const Ref<RespawnController>& place : RespawnsCollection::Places(FindController<RespawnsCollection>()->All()))
    if (place != mine && place != seen) place->Object().DestroyNow();
  LetOpponentSee(*seen);
  EXPECT_EQ(Choose(battle.mate), mine);
}

TEST_P(EachPlace, IsLeftByOneOfTwoWhoComeBackToItAtTheSameMoment) {
  const Ref<RespawnController> place = Choose(battle.me);
  const auto givesWay = [](const Ref<TestPlayer>& player) { return bool(ChooseToGiveWay(*player->model)); };
  ComeBack(*battle.me, *place);
  battle.opponent->Object().SetPosition(place->Object().Position());
  SayWhereHeIs(*battle.opponent);
  EXPECT_FALSE(givesWay(battle.me)) << "the other one only runs past";
  ComeBack(*battle.opponent, *place);
  EXPECT_NE(givesWay(battle.me), givesWay(battle.opponent));
  EXPECT_NE(ChooseToGiveWay(*battle.opponent->model), place);
  Die(*battle.opponent);
  EXPECT_FALSE(HasJustComeBack(*battle.opponent->model)) << "a dead one stays where he fell";
}

INSTANTIATE_TEST_SUITE_P(Modes, EachPlace, testing::Values(GameModeType::Deathmatch, GameModeType::TeamDeathmatch),
                         [](const auto& mode) { return std::string(EnumName(mode.param)); });

}  // namespace
}  // namespace game
