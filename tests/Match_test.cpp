// Whole matches in the real game: from the request to the reward.
#include <gtest/gtest.h>

#include <sstream>

#include "app/Autopilot.h"
#include "engine/core/Bytes.h"
#include "engine/testing/TestPeer.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/BattleModeController.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/RespawnController.h"
#include "game/battle/score/PointsController.h"
#include "game/bots/BotPool.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/ModeData.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/lobby/LobbyFooter.h"
#include "game/meta/GameModeType.h"
#include "game/meta/IGameModel.h"
#include "game/player/Claims.h"
#include "game/player/PlayerEvents.h"
#include "game/player/records/PlayerData.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/screens/RewardScreen.h"
#include "game/services/AnalyticsFile.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/Hands.h"
#include "tests/OtherContent.h"
#include "tests/TestClient.h"
#include "tests/TestGame.h"

namespace game {
namespace {

using backend::Json;

struct MatchTest : testing::Test {
  static constexpr int Seconds = 12;  // of a battle

  MatchTest() {
    game.StartWithServers(meta);
    EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
    const auto note = [this](const char* what) { return [this, what] { story += what; }; };
    Broadcaster::On<BattleStarted>() += note("started ");
    Broadcaster::On<BattleFinished>() += note("finished ");
    Broadcaster::On<MatchReward>() += note("rewarded ");
    Broadcaster::On<BattleFinished>() += []() { EndOnceMore(); };
  }

  // Ends the battle a second time, as the next master may.
  static void EndOnceMore() {
    const auto mode = FindController<BattleModeController>();
    mode->Object().Find<NetObject>()->Call<&BattleModeController::EndBattle>(To::All, std::int16_t{7}, std::int16_t{7});
  }

  void Play(std::string_view scene, std::string_view mode) {
    story.clear();
    Matches().TryStartCustom(scene, mode, /*enableBot=*/true);
    ASSERT_TRUE(game.scene.RunUntil([&] { return story.ends_with("rewarded "); }, 60 + Seconds)) << story;
  }

  // What the client has told the server with each `command`.
  std::vector<Json> Told(std::string_view command) const {
    std::vector<Json> told;
    std::istringstream lines(meta->heard);
    for (std::string line; std::getline(lines, line);) {
      const Json packet = Json::parse(line, nullptr, /*allow_exceptions=*/false);
      if (packet.is_array() && packet.at(0) == command) told.push_back(packet.at(1));
    }
    return told;
  }

  TemporaryFolder folder;
  std::shared_ptr<TestServer> meta = std::make_shared<TestServer>(backend::MetaSettings{
      .content = ShortBattles(folder.Path(), Seconds), .data = folder.Path() / "data", .countdown = 0});
  TestGame game;
  std::string story;
};
struct EachMode : MatchTest, testing::WithParamInterface<GameModeType> {};

// Whoever looks for opponents asks the battle's scene, so it must know the two sides.
void ExpectTwoSides() {
  const auto hub = FindController<IBattleSceneController>();
  const PlayerModel& me = *hub->MyPlayer();
  const auto enemies = hub->EnemyModels(), friends = hub->FriendModels();  // I am among my friends
  for (const Ref<PlayerModel>& enemy : enemies) EXPECT_TRUE(AreOpponents(me, *enemy));
  for (const Ref<PlayerModel>& mate : friends) EXPECT_FALSE(AreOpponents(me, *mate));
  EXPECT_EQ(enemies.size() + (HasTeams() ? friends.size() : 1), hub->AllPlayerModels().size());
  for (int place = 0; const Ref<StatPlayer>& row : hub->PlayersStats()) EXPECT_EQ(row->position, ++place);
}

// What an object tells of itself is what its other copies understand.
void ExpectStatesAreReadAsTheyAreWritten() {
  for (const Ref<NetObject>& object : Scenes::FindAll<NetObject>()) {
    for (const Ref<NetState>& found : object->Object().FindAll<NetState>()) {
      NetState& part = *found;
      if (dynamic_cast<PhotonTransformViewCustom*>(&part)) continue;  // writes places rounded, so they differ
      const auto tell = [&] {
        ByteWriter state;
        part.WriteState(state);
        return state.Payload();
      };
      const Bytes told = tell();
      ByteReader reader(told);
      part.ReadState(reader);
      EXPECT_EQ(tell(), told) << object->Object().Path() << " " << typeid(part).name();
    }
  }
}

// By player's id: how many others they have defeated, and how often they were defeated.
using Fights = std::map<std::string, std::pair<int, int>>;

TEST_P(EachMode, GoesFromTheRequestToTheReward) {
  Fights seen, told;
  Broadcaster::On<LocalPlayerBecomesDead>() += [&](const LocalPlayerBecomesDead& death) {
    const auto idOf = [](const auto& player) { return player->CurrentPlayerModel()->ID; };
    if (death.kill.Killer != death.kill.Victim) ++seen[idOf(death.kill.Killer)].first;
    ++seen[idOf(death.kill.Victim)].second;
  };
  Broadcaster::On<BattleFinished>() += [](const BattleFinished& battle) {
    EXPECT_EQ(EnumName(battle.result->Mode), EnumName(GetParam())) << "whatever was played before";
    ExpectTwoSides();
    ExpectStatesAreReadAsTheyAreWritten();
  };
  Play(FindScene(GetParam()), EnumName(GetParam()));
  EXPECT_EQ(story, "started finished rewarded ");
  const std::vector<Json> results = Told("battle_result");
  ASSERT_EQ(results.size(), 1) << "a match ends once";
  for (const Json& player : results[0].at("al")) {
    const Json& scores = player.at("s");
    const std::pair fights(scores.at("Kills").get<int>(), scores.at("Deaths").get<int>());
    if (fights != std::pair(0, 0)) told[player.at("id")] = fights;
  }
  EXPECT_EQ(told, seen);
  const Json& medals = results[0].at("bsp");
  EXPECT_EQ(medals.size(), 4u);
  for (const auto& medal : medals.items()) {
    const auto value = [&](const Json& player) {
      return player.at("s").at(medal.key()).get<int>() * (medal.key() == "Deaths" ? -1 : 1);
    };
    const Json* best = backend::FindBy(results[0].at("al"), "id", medal.value());
    ASSERT_TRUE(best) << medals;
    for (const Json& player : results[0].at("al")) EXPECT_GE(value(*best), value(player)) << medal.key();
  }
  const std::string analytics = ReadFile(Folders::Data() / AnalyticsFile::FileName).value_or("");
  EXPECT_NE(analytics.find("combo"), analytics.npos) << analytics;
  EXPECT_EQ(game.scene.Errors(), "");
}

// The other tests play only the first map of each mode.
TEST_F(MatchTest, EachMapHasItsBattles) {
  const MapInfoContainer& list = *Resources::Load<MapInfoContainer>("Data/MapInfoContainer");
  for (const MapInfoContainer::MapInfo& map : list.maps) {
    Play(map.projectScene, EnumName(map.avaliableModes.front()));
    EXPECT_EQ(game.scene.Errors(), "") << map.projectScene;
  }
}

TEST_F(MatchTest, TheRewardIsKeptAndAnotherMatchFollows) {
  const auto soft = [] { return Profile().Resources().Soft; };
  const auto gui = TheGame::ioc().getClass<IGuiManager>();
  for (int match = 0; match < 2; ++match) {
    const int before = soft();
    Play(FindScene(GameModeType::Deathmatch), "Deathmatch");
    ASSERT_TRUE(game.scene.RunUntil([] { return bool(Scenes::FindNamed("_rewardButton")); })) << match;
    Scenes::FindNamed("_rewardButton")->Find<Button>()->clicked.Raise();
    game.scene.Run(1);
    const std::string title = Scenes::FindNamed("_currentScreenName")->Find<Text>()->text;
    EXPECT_NE(title.find(" · Place "), title.npos) << title;
    gui->TryGet<RewardScreen>()->OnTakeRewardPressed();
    EXPECT_TRUE(gui->TryGet<InventoryStartScreen>()) << "the next battle is one button away";
    EXPECT_GT(soft(), before);
    EXPECT_FALSE(EndBattleScene::LastBattleFinishedData());
  }
  gui->TryGet<InventoryStartScreen>()->Close();
  EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }));
  const auto stored = Json::parse(*ReadFile(folder.Path() / "data/profiles/10001.json"));
  EXPECT_NE(stored.dump().find("\"s\":" + std::to_string(soft())), std::string::npos) << "also after a restart";
}

TEST_F(MatchTest, ARewardThatNobodySawIsntTheNextBattles) {
  Play(FindScene(GameModeType::Deathmatch), "Deathmatch");
  ASSERT_TRUE(game.scene.RunUntil([] { return bool(Scenes::FindNamed("_rewardButton")); }));
  game.Connection().HardReconnect(/*withDelay=*/false);
  ASSERT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
  bool isRewarded = true;
  Broadcaster::On<BattleFinished>() +=
      [&](const BattleFinished& battle) { isRewarded = battle.result->MatchReward.has_value(); };
  Play(FindScene(GameModeType::Deathmatch), "Deathmatch");
  EXPECT_FALSE(isRewarded);
}

TEST_F(MatchTest, NobodyScoresForOthersButTheMaster) {
  Matches().TryStartCustom(FindScene(GameModeType::TeamDeathmatch), "TeamDeathmatch", /*enableBot=*/false);
  Room& room = Room::Current();
  ASSERT_TRUE(game.scene.RunUntil([&] { return FindController<BattleModeController>() && room.Settings().open; }));
  const auto hub = FindController<IBattleSceneController>();
  EXPECT_EQ(EnumName(hub->MyPlayer()->Team), Matches().usersTeam().at(Profile().Id())) << "as the server says";
  PlayerTeamExtention::SetTeam(Team::none);
  hub->RequestLocalPlayerTeam();
  EXPECT_EQ(PlayerTeamExtention::GetTeam(room.Me()), hub->MyPlayer()->Team);
  TestPeer eve;
  const int id = dynamic_cast<Component&>(*hub).Object().Find<NetObject>()->netId;
  const auto scoreAfter = [&](Team team, std::int16_t points) {
    eve.Call(id, To::All, "AddTeamScoreRPC", {static_cast<std::uint8_t>(team), points});
    game.scene.Frames(8);
    return hub->TeamScore(team);
  };
  eve.Enter(Enter::Join, room.Name(), "Eve");
  game.scene.Frames(8);
  ASSERT_EQ(room.Players().size(), 2u);
  for (const Team team : {Team::red, Team::blue}) EXPECT_EQ(scoreAfter(team, 20), 0);

  room.SetMaster(*room.Players().back());
  game.scene.Frames(8);
  const Ref<PlayerModel> me = hub->MyPlayer();
  const auto killSomebody = [&] {
    NoteKill({.KillerId = me->PhotonView->netId});
    hub->AddTeamScore(me->Team, 20);
    game.scene.Frames(8);
  };
  killSomebody();
  EXPECT_EQ(hub->TeamScore(me->Team), 0) << "she has yet to tell it";
  ByteWriter told;
  told.Put(/*blue=*/20, /*red=*/20, room.Time());
  eve.SayState(id, {told.Written()});
  game.scene.Frames(8);
  EXPECT_EQ(hub->TeamScore(me->Team), 20);
  room.SetProperties({{"points of 7", 30}});  // a client notes these points when player 7 leaves
  eve.Heard();
  killSomebody();
  eve.SayState(id, {told.Written()});    // the score without these points: Eve hasn't counted them yet
  eve.Say(Op::Master, room.Me().actor);  // makes me the master before she has
  game.scene.Frames(20);
  EXPECT_EQ(hub->TeamScore(me->Team), 40) << "each point once";
  EXPECT_NE(eve.Heard().find("points of 7"), std::string::npos);
}

// Whoever leads may have hung for some seconds, and not know yet that another client leads now.
TEST_F(MatchTest, WhatOneEarnsIsToldToWhoeverLeads) {
  Matches().TryStartCustom(FindScene(GameModeType::TeamDeathmatch), "TeamDeathmatch", /*enableBot=*/false);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  const auto hub = FindController<IBattleSceneController>();
  Room& room = Room::Current();
  TestPeer eve;
  eve.Enter(Enter::Join, room.Name(), "Eve");
  game.scene.Frames(8);
  const Ref<PlayerModel> me = hub->MyPlayer();
  const auto scoreAfterAKill = [&] {
    eve.Heard();
    NoteKill({.KillerId = me->PhotonView->netId});
    PointsController& points = *me->Controller->Object().Find<PointsController>();
    points.AddPoints({{.addedPoints = 20}}, me->Team);
    points.AddPoints(5);
    game.scene.Frames(8);
    const std::string heard = eve.Heard();
    EXPECT_NE(heard.find("AddTeamScoreRPC"), heard.rfind("AddTeamScoreRPC")) << "she is told of both";
    return hub->TeamScore(me->Team);
  };
  room.SetMaster(*room.Players().back());
  EXPECT_EQ(scoreAfterAKill(), 0) << "she leads, and hasn't counted them yet";
  eve.Say(Op::Master, room.Me().actor);
  game.scene.Frames(8);
  EXPECT_EQ(hub->TeamScore(me->Team), 25);
  EXPECT_EQ(scoreAfterAKill(), 50) << "each point once";
}

// Over a slow line the host's own points, and those of its bots, come back from the server only later.
TEST_F(MatchTest, WhatIsEarnedInTheLastMomentCounts) {
  Matches().TryStartCustom(FindScene(GameModeType::TeamDeathmatch), "TeamDeathmatch", /*enableBot=*/false);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  Servers::Between().delay = 0.7;
  game.scene.Run(5);
  const Ref<PlayerModel> me = FindController<IBattleSceneController>()->MyPlayer();
  me->Controller->Object().Find<PointsController>()->AddPoints({{.addedPoints = 20}}, me->Team);
  FindController<BattleModeController>()->OnTimeReset();
  ASSERT_TRUE(game.scene.RunUntil([] { return bool(EndBattleScene::LastBattleFinishedData()); }, 20));
  Servers::Between() = {};
  EXPECT_EQ(EndBattleScene::LastBattleFinishedData()->FriendScore, 20);
}

TEST_F(MatchTest, KillsAddNothingToWhatATeamCarries) {
  Matches().TryStartCustom(FindScene(GameModeType::TeamCAC), "TeamCAC", /*enableBot=*/false);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  const auto hub = FindController<IBattleSceneController>();
  int mostSeen = 0;
  const Tracked listener;  // ends before the game, so that it doesn't hear of those who leave then
  hub->PlayerInfoChanged += {&listener, [&] { mostSeen = std::max(mostSeen, hub->FriendScore()); }};
  hub->AddTeamScore(hub->MyPlayer()->Team, 20);
  game.scene.Frames(8);
  EXPECT_EQ(mostSeen, 0);
}

TEST_F(MatchTest, ItsMasterSetsScoresAndTimeForAll) {
  Matches().TryStartCustom(FindScene(GameModeType::TeamDeathmatch), "TeamDeathmatch", /*enableBot=*/true);
  const auto mode = [] { return FindController<BattleModeController>(); };
  ASSERT_TRUE(game.scene.RunUntil([&] { return mode() && mode()->IsStartBattle() && mode()->IsBotsSpawned(); }, 60));
  const auto hub = FindController<IBattleSceneController>();
  int shown = 0;
  const Tracked listener;  // ends before the game, so that it doesn't hear of those who leave then
  hub->PlayerInfoChanged += {&listener, [&] { shown = hub->TeamScore(Team::red); }};
  hub->SetTeamScoreAll(Team::red, 30);
  EXPECT_EQ(shown, 30);
  hub->AddTeamScoreAll(Team::red, 4);
  EXPECT_EQ(shown, 34);

  const auto bots = FindController<BotPool>();
  const auto size = [&](Team team) { return bots->PlayerIdsPerTeam(team).size(); };
  const std::size_t all = size(Team::red) + size(Team::blue);
  EXPECT_EQ(all, hub->AllPlayerModels().size());
  bots->CreateBotFromCheatPanel();
  bots->CreateBotFromCheatPanel();
  EXPECT_EQ(size(Team::red), size(Team::blue)) << "the smaller one gets it";
  EXPECT_EQ(size(Team::red) + size(Team::blue), all + 2);

  TestPeer eve;
  eve.Enter(Enter::Join, Room::Current().Name(), "Eve");
  game.scene.Frames(8);
  eve.Call(dynamic_cast<Component&>(*hub).Object().Find<NetObject>()->netId, To::All, "SetTeamScoreAllRPC",
           {static_cast<std::uint8_t>(Team::red), std::int16_t{0}});
  eve.Call(mode()->Object().Find<NetObject>()->netId, To::All, "TimeReset", {});
  game.scene.Frames(8);
  EXPECT_GE(hub->TeamScore(Team::red), 34) << "a guest doesn't";
  EXPECT_FALSE(mode()->IsEndBattle());
  meta->rules->Announce("match_wait", R"({"s":"Destroy","r":")" + Matches().CurrentMatchInfo()->GUID + "\"}");
  game.scene.Run(0.5);
  EXPECT_TRUE(Hands::IsInBattle()) << "who fights goes on, also if the server has given the match up";
  mode()->OnTimeReset();
  game.scene.Frames(3);
  EXPECT_TRUE(mode()->IsEndBattle());
}

TEST_F(MatchTest, NobodyComesBackBesideOpponents) {
  Matches().TryStartCustom(FindScene(GameModeType::TeamDeathmatch), "TeamDeathmatch", /*enableBot=*/true);
  const auto hub = [] { return FindController<IBattleSceneController>(); };
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started " && hub()->EnemyModels().size() == 3; }, 60));
  PlayerModel& me = *hub()->MyPlayer();
  const auto places = FindController<RespawnsCollection>()->For(me, GameModeType::TeamDeathmatch);
  for (const Ref<PlayerModel>& other : hub()->OtherPlayerModels())
    other->PlayerTransform->SetPosition(AreOpponents(me, *other) ? places[0]->Object().ToWorld({0, 0, 3}) : Vec3(-999));
  for (int life = 0; life < 50; ++life) {
    me.CameraHolder->SetRotation(FromEuler({0, 90, 0}));
    hub()->RespawnPlayer(me);
    EXPECT_FALSE(places[0]->Has(*me.PlayerTransform));
    const auto here = std::ranges::find_if(places, [&](const auto& place) { return place->Has(*me.PlayerTransform); });
    ASSERT_NE(here, places.end());
    for (const Ref<SceneObject>& part : {me.PlayerTransform, me.CameraHolder})
      EXPECT_LT(Angle((*here)->Object().Forward(), part->Forward()), 1) << "looks into the map";
  }
}

TEST_F(MatchTest, WhoIsStillComingAsItEndsGoesBackToTheLobby) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/true);
  ASSERT_TRUE(game.scene.RunUntil([] { return bool(FindController<BattleModeController>()); }));
  EndOnceMore();
  EXPECT_FALSE(game.IsIn(RoomType::Lobby));
  EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }));
  EXPECT_EQ(story, "") << "nothing is shown";
  EXPECT_EQ(game.scene.Errors(), "");
}

TEST_F(MatchTest, WhoseNewHostNeverBeginsItGoesBackToTheLobby) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/false);
  const auto mode = [] { return FindController<IBattleModeController>(); };
  ASSERT_TRUE(game.scene.RunUntil([&] { return mode() && mode()->SecondsToStart() > 0; }, 60));
  TestPeer eve;
  eve.Enter(Enter::Join, Room::Current().Name(), "Eve");
  game.scene.Frames(8);
  ASSERT_EQ(Room::Current().Players().size(), 2u);
  Room::Current().SetMaster(*Room::Current().Players().back());
  EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 40));
  EXPECT_EQ(story, "");
}

TEST_F(MatchTest, IsCountedDownWhileOneLooksAround) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/true);
  const auto mode = [] { return FindController<IBattleModeController>(); };
  ASSERT_TRUE(game.scene.RunUntil([&] { return mode() && mode()->SecondsToStart() > 0; }, 60));
  const Ref<IWeaponController> gun = Hands::Me()->PlayerWeaponController()->CurrentWeapon();
  const int full = gun->CurrentClipAmmo();
  std::string counted;
  mode()->SecondsToStartChanged += [&](int seconds) { counted += std::to_string(seconds) + " "; };
  const SceneObject &me = Hands::Me()->Object(), &eye = FindController<Camera>()->Object();
  const Quat view = eye.Rotation();
  const Vec3 place = me.Position();
  int lives = 0;
  Hands::Me()->LocalPlayerRespawned += [&](IGamePlayerController&) { ++lives; };
  std::map<std::string, Vec3> places;  // where each player was first seen, by id
  const auto walked = [&] {            // metres that the farthest player has walked
    float most = 0;
    for (const auto& player : FindController<IBattleSceneController>()->AllPlayerModels()) {
      const Vec3 now = player->PlayerTransform->Position();
      most = std::max(most, glm::distance(now, places.try_emplace(player->ID, now).first->second));
    }
    return most;
  };
  Hands hands(game.scene);
  hands.Hold(KeyCode{'w'});
  hands.Fire(true);
  ASSERT_TRUE(game.scene.RunUntil([&] {
    EXPECT_LT(walked(), 0.3f) << "neither people nor bots";
    EXPECT_EQ(gun->CurrentClipAmmo(), full);
    for (const Ref<StatPlayer>& row : FindController<IBattleSceneController>()->PlayersStats())
      EXPECT_NE(row->PlayerName(), "") << "the leader's name would blink as others come";
    if (mode()->SecondsToStart() > 2) hands.LookAt(eye.Position() + eye.Right());
    return story == "started ";
  }));
  game.scene.Frames(2);
  EXPECT_EQ(counted, "2 1 0 ");
  EXPECT_GT(Angle(eye.Forward(), view * Vec3(0, 0, 1)), 20) << "nobody turns him back";
  EXPECT_EQ(lives, 0) << "others would see him vanish and come back";
  game.scene.Run(1);
  EXPECT_GT(glm::distance(me.Position(), place), 0.5f);
  EXPECT_LT(gun->CurrentClipAmmo(), full) << "what is held counts from then on";

  hands.LetGo();
  TheGame::ioc().getClass<IGuiManager>()->Show("PauseScreen");
  game.scene.Run(0.6);
  hands.Tap("lobby");
  game.scene.Run(0.6);
  hands.Tap<SpecialButton>("_yesButton");
  EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60)) << "who has seen enough leaves";
}

// Other clients hear of the end a frame later, when the player who left is already gone there.
TEST_F(MatchTest, WhoLeavesAsItEndsIsInNobodysResult) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/true);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  const auto players = [] { return FindController<IBattleSceneController>()->AllPlayerModels(); };
  ASSERT_TRUE(game.scene.RunUntil([&] { return players().size() > 2; }));
  const std::size_t count = players().size();
  players().back()->Controller->Object().Destroy();
  EndOnceMore();
  EXPECT_EQ(EndBattleScene::LastBattleFinishedData()->AllPlayers.size(), count - 1);
}

TEST_F(MatchTest, ItsMenuLeavesNothingBehind) {
  const auto gui = TheGame::ioc().getClass<IGuiManager>();
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/false);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  Hands hands(game.scene);
  const auto read = [](std::string_view name) {
    const auto isIt = [name](const Ref<Button>& button) { return button->Object().name == name; };
    const std::vector<Ref<Button>> all = Scenes::FindAll<Button>();
    const auto button = std::ranges::find_if(all, isIt);
    return button == all.end() ? "nothing" : (*button)->Object().FindInChildren<Text>()->text;
  };
  gui->Show("PauseScreen");
  game.scene.Run(1);
  EXPECT_EQ(read("back") + ", " + read("settings") + ", " + read("lobby"), "Continue, Settings, Leave battle");
  hands.Tap("lobby");
  game.scene.Run(1);
  EXPECT_TRUE(gui->TryGet<SimpleDialog>());
  EXPECT_EQ(read("_yesButton") + ", " + read("_noButton"), "Yes, No");
  hands.Tap<SpecialButton>("_noButton");
  game.scene.Run(1);
  EXPECT_FALSE(gui->TryGet<SimpleDialog>());
  EXPECT_TRUE(Hands::IsInBattle()) << "who says no stays";
  hands.Tap("settings");
  EXPECT_TRUE(gui->TryGet<LobbyFooter>());
  for (int i = 0; i < 2; ++i) hands.Press(KeyCode::Escape), game.scene.Run(0.5);
  EXPECT_FALSE(gui->TryGet<LobbyFooter>() || gui->ModalWindowOpened());

  gui->Show("PauseScreen");
  game.scene.Run(0.6);
  hands.Tap("lobby");
  ASSERT_TRUE(game.scene.RunUntil([] { return FindController<IBattleModeController>()->IsEndBattle(); }, Seconds));
  EXPECT_TRUE(gui->TryGet<SimpleDialog>());
  hands.Tap<SpecialButton>("_yesButton");
  ASSERT_TRUE(game.scene.RunUntil([&] { return gui->LastOpenedGui() == "EndBattleScreen"; }, 5))
      << "who leaves as it ends has earned his reward";
  game.scene.Run(0.5);
  EXPECT_FALSE(gui->ModalWindowOpened()) << "the result is seen whatever was open";
  EXPECT_EQ(game.scene.Errors(), "");
}

TEST_F(MatchTest, TheCommandLineLeadsAPersonIntoOneBattle) {
  const Journal journal(/*savesPictures=*/false);
  const Autopilot autopilot("Deathmatch", /*until=*/"", journal);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  game.Connection().HardReconnect(/*withDelay=*/false);
  ASSERT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
  game.scene.Run(5);
  EXPECT_TRUE(game.IsIn(RoomType::Lobby) && !Matches().Matching()) << "the next one is up to him";
}

// HardReconnect starts the whole game again, here in the midst of a battle.
TEST_F(MatchTest, WhoStartsTheGameAnewLeavesItWhole) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/true);
  ASSERT_TRUE(game.scene.RunUntil([&] { return story == "started "; }, 60));
  game.Connection().HardReconnect(/*withDelay=*/false);
  EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
  EXPECT_EQ(game.scene.Errors(), "");
}

INSTANTIATE_TEST_SUITE_P(Modes, EachMode, testing::ValuesIn(BattleModes()),
                         [](const auto& mode) { return std::string(EnumName(mode.param)); });

}  // namespace
}  // namespace game
