// What ends a battle, and when.
#include <limits>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleModeController.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/Objectives.h"
#include "game/battle/RespawnController.h"
#include "game/battle/modes/ModeController.h"
#include "game/battle/score/IPointsController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

constexpr Team Blue = Team::blue, Red = Team::red;

TEST(AloneOrInTeams, OneWinsWithEnoughPoints) {
  TestBattle battle(R"("PointsController": {})");
  const auto isOver = [&](GameModeType mode) {
    const auto rules = ModeController::Create(mode, {.MaxScore = 10});
    rules->Update(battle.hub);
    return rules->MatchFinished();
  };
  for (const GameModeType mode : {GameModeType::TeamDeathmatch, GameModeType::TeamDeathmatchTakePoint}) {
    for (const auto& [blue, red] : {std::pair(9, 9), {10, 0}, {0, 10}}) {
      battle.hub.scores = {{Blue, blue}, {Red, red}};
      EXPECT_EQ(isOver(mode), blue + red == 10) << EnumName(mode) << " " << blue << ":" << red;
    }
  }
  for (const int points : {9, 10}) {
    battle.opponent->PointsController()->StatInfo().points = static_cast<std::int16_t>(points);
    EXPECT_EQ(isOver(GameModeType::Deathmatch), points == 10);
  }
}

// A team takes the point after three seconds, and then gets three points each second.
TEST(ControlPoint, PaysWhoeverHoldsIt) {
  for (const Team team : {Blue, Red}) {
    TestBattle battle;
    TestPlayer& holder = *(team == Blue ? battle.mate : battle.opponent);
    battle.me->Object().SetPosition({40, 0.9f, 40});
    SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Parts/ControlPoint"),
                      {.position = holder.Object().Position()});
    battle.scene.Run(5.5);
    EXPECT_EQ(battle.hub.TeamScore(team), 9);
    EXPECT_EQ(battle.hub.TeamScore(team == Blue ? Red : Blue), 0);

    TestPlayer& other = *(team == Blue ? battle.opponent : battle.mate);
    other.Object().SetPosition(holder.Object().Position());
    for (const bool isAlone : {true, false}) {
      holder.isDead = isAlone;
      battle.scene.Run(1.5);
    }
    const Ref<IControlPoint> point = FindController<IControlPoint>();
    const float left = point->InfluenceValue();
    EXPECT_LT(left, 1);
    battle.scene.Run(2);
    EXPECT_EQ(point->InfluenceValue(), left) << "nobody wins or loses it while both are there";
  }
}

struct TestStuff final : Tracked, IStuffManager {
  explicit TestStuff(const TestBattle& where) : battle(where) { ControllersManager::Instance().AddController(this); }
  int CountOf(Actor player) const override {
    return player == battle.me->View()->Owner() ? mine : player == battle.mate->View()->Owner() ? mates : theirs;
  }
  int LocalPlayerStuffCount() const override { return mine; }

  const TestBattle& battle;
  int mine = 0, mates = 0, theirs = 0;
};

TEST(AMap, HoldsOnlyWhatTheModeNeeds) {
  using enum GameModeType;
  for (const GameModeType mode : {TeamDeathmatch, TeamDeathmatchTakePoint, TeamWagonCapture}) {
    TestBattle battle;
    battle.ChangeMode(mode);
    SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
    battle.scene.Frames(2);
    EXPECT_EQ(!Scenes::FindAll<IControlPoint>().empty(), mode == TeamDeathmatchTakePoint) << EnumName(mode);
    EXPECT_EQ(!Scenes::FindAll<IWagonController>().empty(), mode == TeamWagonCapture) << EnumName(mode);
  }
}

TEST(CaptureAndControl, IsWonByWhoLeadsWithEnoughForLongEnough) {
  TestBattle battle;
  TestStuff stuff(battle);
  stuff.mates = 4;
  PlayerModel bot;  // a bot that my client runs: what I carry mustn't count for it, too
  bot.IsPlayer = false;
  bot.Team = Blue;
  bot.PhotonView = battle.me->View();
  battle.hub.AddNewPlayer(bot);
  const auto rules = ModeController::Create(GameModeType::TeamCAC, {.MaxScore = 10, .Timer = 30});
  std::string story;
  rules->StartedTimer += [&](float seconds) { story += std::to_string(int(seconds)) + " s, "; };
  rules->ResetedTimer += [&] { story += "reset, "; };
  const struct {
    int ours, theirs;
    const char* story;
  } cases[] = {{9, 8, "reset, "},   {10, 9, "30 s, "},  {12, 9, ""},
               {12, 12, "reset, "}, {12, 13, "30 s, "}, {14, 13, "reset, 30 s, "}};
  for (const auto& c : cases) {
    stuff.mine = c.ours - stuff.mates;
    stuff.theirs = c.theirs;
    rules->Update(battle.hub);
    EXPECT_EQ(std::exchange(story, {}), c.story) << c.ours << ":" << c.theirs;
    EXPECT_EQ(battle.hub.TeamScore(Blue), c.ours);
    EXPECT_EQ(battle.hub.TeamScore(Red), c.theirs);
  }
  EXPECT_FALSE(rules->MatchFinished());
  rules->TimeIsUp();
  EXPECT_TRUE(rules->MatchFinished());
}

// A battle with its real clock. This client is the room's master.
struct Clocked : testing::Test {
  void Make(GameModeType played) {
    battle.ChangeMode(played);
    ControllersManager::Instance().RemoveController(battle.mode);
    mode = NetObject::Create("BattleModeController", Vec3(0), Quat(1, 0, 0, 0), {}, Owned::ByRoom)
               ->Find<BattleModeController>();
  }
  void Begin(GameModeType played) {
    Make(played);
    ASSERT_TRUE(battle.scene.RunUntil([&] { return mode->IsStartBattle(); }, 20));
  }
  // Lets the room's master tell when the battle ends.
  void Hear(double end) {
    ByteWriter state;
    state.Put(/*isFirstKill=*/false, /*isBotsSpawned=*/false, /*start=*/0.0, end, /*usualEnd=*/end);
    ByteReader told(state.Written());
    mode->ReadState(told);
  }
  TestBattle battle;
  Ref<BattleModeController> mode;
};

TEST_F(Clocked, ALeadThatIsLostGivesTheUsualTimeBack) {
  TestStuff stuff(battle);
  Begin(GameModeType::TeamCAC);
  const auto secondsWith = [&](int mine) {
    stuff.mine = mine;
    battle.scene.Run(1);
    return mode->TimeToEnd();
  };
  const float usual = mode->TimeToEnd();
  EXPECT_NEAR(secondsWith(30), 29, 1);
  EXPECT_TRUE(Room::Current().Settings().open) << "it may still last for long";
  EXPECT_NEAR(secondsWith(29), usual - 2, 1);
}

TEST_F(Clocked, WhoLeavesOnceItIsOverTakesNothingFromTheResult) {
  TestStuff stuff(battle);
  Begin(GameModeType::TeamCAC);
  stuff.mates = 7;
  battle.scene.Frames(2);
  mode->OnTimeReset();
  ASSERT_TRUE(battle.scene.RunUntil([&] { return mode->IsEndBattle(); }));
  stuff.mates = 0;
  battle.scene.Run(2);
  ASSERT_TRUE(EndBattleScene::LastBattleFinishedData());
  EXPECT_EQ(EndBattleScene::LastBattleFinishedData()->FriendScore, 7);
}

TEST_F(Clocked, WaitsAMomentForWhoIsStillLoading) {
  const auto load = [&](bool isLoading) {
    battle.room.other.Say(Op::Player, std::string("Eve"), NestProperties({{"isLoading", isLoading}}));
    battle.scene.Frames(8);
  };
  battle.hub.AddNewPlayer(*battle.mate->model);  // so that there are enough players to begin
  load(true);
  Make(GameModeType::TeamDeathmatch);
  battle.scene.Run(4);
  EXPECT_FALSE(mode->IsStartBattle());
  load(false);
  EXPECT_TRUE(mode->IsStartBattle());
}

TEST_F(Clocked, GuestsAwaitTheBeginningHoweverLongTheyHaveLoaded) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
  ControllersManager::Instance().RemoveController(battle.hub);
  Make(GameModeType::TeamDeathmatch);
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Run(20);
  ControllersManager::Instance().AddController(battle.hub);
  battle.scene.Run(5);
  for (const Ref<Text>& text : Scenes::FindAll<Text>()) EXPECT_NE(text->text, "WAITING FOR SERVER") << "on the way out";
}

TEST_F(Clocked, BeginsWhereEachHasWaited) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Foundry"));
  battle.scene.Frames(2);
  FindController<RespawnsCollection>()->All().at(3)->SpawnPlayer(battle.me->Object());
  battle.me->Story();
  Begin(GameModeType::TeamDeathmatch);
  battle.scene.Frames(8);
  EXPECT_EQ(battle.me->Story(), "started at 3 ");
}

TEST_F(Clocked, WhoseHostHangsSeesTheResultAllTheSame) {
  Begin(GameModeType::TeamDeathmatch);
  battle.hub.scores = {{Blue, 7}, {Red, 2}};
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  Hear(Room::Current().Time() + 1);
  battle.scene.Run(15);
  const Ref<BattleFinishedData> result = EndBattleScene::LastBattleFinishedData();
  ASSERT_TRUE(result);
  EXPECT_EQ(result->FriendScore, 7);
  EXPECT_EQ(result->EnemyScore, 2);
}

TEST_F(Clocked, GuestsFightOnForAsLongAsBlueHoldsTheWagon) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Parts/Payload"));
  Begin(GameModeType::TeamWagonCapture);
  battle.me->Object().SetPosition(FindController<IWagonController>()->Wagon()->Position());
  PhotonEventsManager::Invoke<PhotonEventsCode::StartOvertime>(To::AllKept, 0);
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Frames(8);
  Hear(Room::Current().Time());
  battle.scene.Run(12);
  EXPECT_FALSE(mode->IsEndBattle());
  battle.me->Object().SetPosition({40, 0.9f, 40});
  battle.scene.Run(12);
  EXPECT_TRUE(mode->IsEndBattle()) << "blue has left it, and the host says nothing";
}

TEST_F(Clocked, NoGuestEndsIt) {
  Begin(GameModeType::TeamDeathmatch);
  const int id = mode->Object().Find<NetObject>()->netId;
  for (const char* call : {"StopBattle", "EndBattle"})
    battle.room.other.Call(id, To::All, call, {std::int16_t{7}, std::int16_t{7}});
  battle.scene.Frames(8);
  EXPECT_FALSE(mode->IsEndBattle());
}

// This test runs on the real map, with the places where its players begin.
TEST(Wagon, BeginsBesideBlueAndRollsWhileBlueIsAloneWithIt) {
  TestBattle battle;
  battle.ChangeMode(GameModeType::TeamWagonCapture);
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
  battle.scene.Frames(2);
  const auto wagon = FindController<IWagonController>();
  const auto distance = [&](const Component& from) {
    return glm::distance(from.Object().Position(), wagon->Wagon()->Position());
  };
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) {
    for (const auto& place : FindController<RespawnsCollection>()->For(*player->model, battle.mode.mode))
      EXPECT_EQ(distance(*place) < 45, player == battle.me) << distance(*place);
  }

  const auto rollsWith = [&](std::initializer_list<Ref<TestPlayer>> pushers) {
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent})
      player->Object().SetPosition(Vec3(99));
    float before = 0;
    for (int frame = 0; frame < 120; ++frame, battle.scene.Frames()) {
      for (const Ref<TestPlayer>& player : pushers)  // from 3 m away red stops the wagon, but blue couldn't push it
        player->Object().SetPosition(wagon->Wagon()->ToWorld({player == battle.opponent ? 3.0f : 0.0f, 0, 0}));
      if (frame == 60) before = wagon->DistanceRatio();  // by now the wagon has stopped, or gathered speed
    }
    return wagon->DistanceRatio() - before;  // the share of its track that it has rolled in one second
  };
  const int duration = ModeData::Of(GameModeType::TeamWagonCapture).parameters.MatchDuration;
  const Vec3 start = wagon->Wagon()->Position();
  EXPECT_GT(rollsWith({battle.mate}), 1.5f / float(duration)) << "it can be brought there in time";
  EXPECT_GT(glm::dot(wagon->Wagon()->Forward(), wagon->Wagon()->Position() - start), 0) << "front first";
  EXPECT_LE(rollsWith({battle.opponent}), 0);
  EXPECT_LE(rollsWith({battle.me, battle.mate, battle.opponent}), 0);
  battle.opponent->isDead = true;
  EXPECT_GT(rollsWith({battle.me, battle.mate, battle.opponent}), 0) << "the dead hold nothing";

  const auto rules = ModeController::Create(GameModeType::TeamWagonCapture, {});
  const auto hear = [&](float distance) {
    ByteWriter state;
    state.Put(distance, /*captured=*/1.0f, /*sinceLeft=*/0.0f);
    ByteReader told(state.Written());
    dynamic_cast<NetState&>(*wagon).ReadState(told);
    battle.scene.Frames(2);
  };
  for (const float distance : {5.0f, 9999.0f}) {
    hear(distance);
    rules->Update(battle.hub);
    EXPECT_EQ(rules->MatchFinished(), distance > 5) << "at the end of its track";
  }
  EXPECT_EQ(battle.hub.TeamScore(Blue), 1);

  for (const Ref<TestPlayer>& player : {battle.me, battle.mate}) player->Object().SetPosition(Vec3(99));
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Frames(8);
  hear(10);
  battle.scene.Run(1);  // until the wagon stands still
  const float before = wagon->DistanceRatio();
  hear(12.5f);
  battle.scene.Run(2);
  EXPECT_GT(wagon->DistanceRatio(), before) << "guests follow the master's";
}

TEST(ControlPoint, IsWhoseTheMasterSays) {
  TestBattle battle;
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Parts/ControlPoint"), {.position = Vec3(30, 0, 30)});
  const Ref<IControlPoint> point = FindController<IControlPoint>();
  ByteWriter state;
  state.Put(/*influence=*/Red, 1.0f, /*owner=*/Red);
  ByteReader told(state.Written());
  dynamic_cast<NetState&>(*point).ReadState(told);
  EXPECT_EQ(point->CurrentOwner(), Red);
  const Ref<Material> zone = Scenes::FindNamed("Zone")->Find<engine::Renderer>()->FirstMaterial();
  const Color theirs = zone->Get<Color>("_Color");
  PlayerTeamExtention::SetTeam(Red);
  battle.scene.Run(1.1);
  EXPECT_NE(zone->Get<Color>("_Color"), theirs) << "who comes later hears of it before he has a side";
}

TEST_F(Clocked, IsCountedDownAlsoForWhoComesLater) {
  battle.ChangeMode(GameModeType::TeamDeathmatch);
  ControllersManager::Instance().RemoveController(battle.mode);
  const Ref<SceneObject> made = NetObject::Create("BattleModeController", Vec3(0), Quat(1, 0, 0, 0), {}, Owned::ByRoom);
  constexpr double Never = std::numeric_limits<double>::max();
  ByteWriter state;
  state.Put(/*isFirstKill=*/false, /*isBotsSpawned=*/false, /*start=*/Room::Current().Time() + 1.5, Never, Never);
  ByteReader told(state.Written());
  made->Find<BattleModeController>()->ReadState(told);
  battle.scene.Frames(2);
  EXPECT_EQ(made->Find<BattleModeController>()->SecondsToStart(), 2);

  EXPECT_TRUE(Room::Current().Settings().open);
  ByteWriter lastSeconds;
  const double end = Room::Current().Time() + 5;
  lastSeconds.Put(/*isFirstKill=*/false, /*isBotsSpawned=*/false, /*start=*/end - 100, end, /*usualEnd=*/end);
  ByteReader heard(lastSeconds.Written());
  made->Find<BattleModeController>()->ReadState(heard);
  battle.scene.Run(1);
  EXPECT_FALSE(Room::Current().Settings().open) << "nobody comes just before the end";

  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Frames(8);
  battle.room.other.Call(made->Find<NetObject>()->netId, To::Others, "StopBattle");
  battle.scene.Frames(8);
  EXPECT_FALSE(battle.input.isOn) << "nobody fights on after the end";
}

TEST(Overtime, BeginsForAllWhoeverComesAsBlueIsAtTheWagon) {
  TestBattle battle;
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Parts/Payload"));
  const auto wagon = FindController<IWagonController>();
  const auto overtime = FindController<IOvertimeController>();
  battle.room.Raise<PhotonEventsCode::StartOvertime>({});
  EXPECT_FALSE(overtime->IsOvertime()) << "that is for the master to say";
  battle.opponent->Object().SetPosition(wagon->Wagon()->Position());  // red stands at the wagon from now on
  battle.me->Object().SetPosition({40, 0.9f, 40});
  battle.scene.Frames(2);
  const auto leftAlone = ModeController::Create(GameModeType::TeamWagonCapture, {});
  leftAlone->TimeIsUp();
  leftAlone->Update(battle.hub);
  EXPECT_TRUE(leftAlone->MatchFinished()) << "there is none while only red is at the wagon";
  battle.hub.scores = {{Blue, 0}, {Red, 0}};

  const auto rules = ModeController::Create(
      GameModeType::TeamWagonCapture,
      {.BlueRespawnTime = 5, .RedRespawnTime = 5, .OvertimeBlueRespawn = 2, .OvertimeRedRespawn = 9});
  EXPECT_EQ(rules->RespawnTime(Blue), rules->RespawnTime(Red));
  const auto isOverWithMeAt = [&](Vec3 place) {
    battle.me->Object().SetPosition(place);
    battle.scene.Frames(2);
    rules->TimeIsUp();
    rules->Update(battle.hub);
    return rules->MatchFinished();
  };
  EXPECT_FALSE(isOverWithMeAt(wagon->Wagon()->Position()));
  EXPECT_TRUE(overtime->IsOvertime());
  EXPECT_LT(rules->RespawnTime(Team::blue), rules->RespawnTime(Red)) << "the attackers have to hurry";
  for (int visits = 0; visits < 3; ++visits) {
    EXPECT_FALSE(isOverWithMeAt({40, 0.9f, 40}));
    battle.scene.Run(2);
    EXPECT_FALSE(isOverWithMeAt({40, 0.9f, 40})) << "who has just left it may come back";
    EXPECT_FALSE(isOverWithMeAt(wagon->Wagon()->Position()));
  }
  battle.scene.Run(60);
  EXPECT_FALSE(isOverWithMeAt({40, 0.9f, 40}));
  TestPeer newcomer;
  newcomer.Enter(Enter::Join, TestRoom::Name, "Ned");
  battle.scene.Frames(8);
  EXPECT_NE(newcomer.Heard().find("Event #1"), std::string::npos);
  battle.scene.Run(2);
  EXPECT_TRUE(isOverWithMeAt({40, 0.9f, 40})) << "after a minute nobody waits so long";
  EXPECT_EQ(battle.hub.TeamScore(Red), 1);
}

}  // namespace
}  // namespace game
