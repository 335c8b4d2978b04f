// From room to room, and back after every kind of loss: the whole game with both servers in this process.
#include <gmock/gmock.h>
#include <malloc.h>

#include "engine/core/Files.h"
#include "engine/testing/TestPeer.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Hand.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/ending/EndBattleScreen.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/events/StartEvents.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/GuiController.h"
#include "game/lobby/LobbyScreen.h"
#include "game/meta/server/ErrorData.h"
#include "game/meta/server/ServerEvents.h"
#include "game/screens/RewardScreen.h"
#include "game/session/ConnectionController.h"
#include "game/session/ConnectionSceneCanvas.h"
#include "tests/OtherContent.h"
#include "tests/TestClient.h"
#include "tests/TestGame.h"

namespace game {
namespace {

using testing::HasSubstr;

struct SessionTest : testing::Test {
  SessionTest() {
    StartServers();
    game.Start();
    Broadcaster::On<ErrorData>() += [this](const ErrorData& error) { story += error.Title + "\n"; };
    EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  }

  void StartServers() {
    meta = std::make_shared<TestServer>(data.Path(), content);
    Servers::Set("meta", meta);
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  }

  // Another takes its place at once.
  void KillMetaServer() {
    meta = nullptr;
    Servers::Set("meta", meta);
    meta = std::make_shared<TestServer>(data.Path(), content);
    Servers::Set("meta", meta);
  }

  bool Reaches(RoomType type) {
    return game.scene.RunUntil([&] { return game.IsIn(type); }, 60);
  }
  void StartBattle(std::string_view scene = "BattleScene_Test") {
    Matches().TryStartCustom(scene, "Deathmatch", /*enableBot=*/false);
  }
  void FollowInvite(std::string room) {
    MatchStartData match;
    match.RoomID = std::move(room);
    match.SceneName = "BattleScene_Test";
    game.Connection().StartJoinMatch(match);
  }
  // The player reads the dialog and goes on.
  bool PressOk() {
    return game.scene.RunUntil([] { return TapOn("buttonsGroup/_okButton").empty(); }, 30);
  }
  std::string Story() { return std::exchange(story, {}); }
  // Whether one sees this layout of the loading picture.
  static bool IsSeen(const char* layout) {
    const Ref<SceneObject> found = Scenes::FindNamed(layout);
    return found && found->Find<CanvasGroup>()->Alpha() > 0;
  }

  const TemporaryFolder data;
  const std::string content = TestBattles(data.Path() / "content");
  std::shared_ptr<TestServer> meta;
  std::string story;
  TestGame game;
};

TEST_F(SessionTest, TheSignInLeadsIntoTheLobbysRoom) {
  EXPECT_EQ(Room::Current().Name(), "lobby-1");
  EXPECT_EQ(Room::Current().Me().name, game.Connection().NickName());
  EXPECT_TRUE(Room::Current().Settings().open && Room::Current().Settings().visible);
  const std::string status = TheGame::ioc().getClass<IClientStatusController>()->GetCurrentStatus();
  EXPECT_THAT(status, HasSubstr(R"("sn":"lobby-1","rt":"lobby","gmt":"none"})"));
  EXPECT_TRUE(ConnectionSceneCanvas::Current());
  EXPECT_NE(IsSeen("logoLayout"), IsSeen("defaultLayout")) << "the game says its name, once";
  game.scene.Run(0.5);
  EXPECT_GT(Scenes::FindNamed("loadinBarFillImage")->Find<Image>()->FillAmount(), 0.8f) << "it is all there";
  float alpha = 1;
  const auto isGone = [&] {
    if (!ConnectionSceneCanvas::Current()) return true;
    const float before = std::exchange(alpha, Scenes::FindNamed("loadingScreen")->Find<CanvasGroup>()->Alpha());
    EXPECT_THAT(before - alpha, testing::AllOf(testing::Ge(0), testing::Lt(0.2f))) << "it fades out, slowly";
    return false;
  };
  EXPECT_TRUE(game.scene.RunUntil(isGone, 3));
  EXPECT_LT(alpha, 0.2f) << "and wholly";
}

TEST_F(SessionTest, AStartRequestLeadsIntoTheBattleAndBack) {
  StartBattle();
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  game.scene.Frames(30);
  EXPECT_EQ(game.Connection().RoomGameMode(), GameModeType::Deathmatch);
  EXPECT_FALSE(game.Connection().WasRejoinedToPreviousMatch()) << "it is another battle than the last one";
  EXPECT_TRUE(Room::Current().Settings().open) << "somebody plays in it";
  EXPECT_FALSE(Room::Current().Me().properties.Get<bool>("isLoading")) << "others may hand it to him";
  EXPECT_THAT(meta->heard, HasSubstr(R"(["battle_ready",{"t":)"));
  EXPECT_EQ(Matches().CurrentMatchInfo()->State, CurrentMatchInfo::MatchStates::Game);

  meta->rules->Announce("lobby", R"({"s":"lobby-1"})");
  game.scene.Run(0.5);
  EXPECT_TRUE(game.IsIn(RoomType::Game)) << "a late answer takes nobody out of his battle";
  Broadcaster::Raise(BattleFinished{nullptr});
  game.Connection().TrySetCurrentRoomVisibleAndOpen(true);
  EXPECT_FALSE(Room::Current().Settings().open || Room::Current().Settings().visible);
  Gui().Show<RewardScreen>()->Close();
  EXPECT_TRUE(Reaches(RoomType::Lobby));
  EXPECT_TRUE(IsSeen("defaultLayout") && !IsSeen("logoLayout")) << "by now one knows the game's name";
  EXPECT_FALSE(Matches().Matching());
  EXPECT_EQ(Story(), "");
}

TEST_F(SessionTest, ABattleWithoutSceneLeadsBackToTheLobby) {
  StartBattle("BattleScene_Nowhere");
  game.scene.RunUntil([&] { return meta->heard.find("room_enter_error") != std::string::npos; });
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  EXPECT_EQ(Story(), "") << "another may be better";
  const std::string& heard = meta->heard;
  const std::string search = "[\"battle_trystart";
  EXPECT_TRUE(game.scene.RunUntil([&] { return heard.find(search) != heard.rfind(search); })) << "and is looked for";
  StartBattle("BattleScene_Nowhere");
  ASSERT_TRUE(game.scene.RunUntil([&] { return !story.empty(); }));
  EXPECT_EQ(Story(), "Join photon room failed\n");
  EXPECT_TRUE(PressOk());
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  EXPECT_THAT(meta->heard, HasSubstr(R"(["room_enter_error",{"r":"match-)"));
  EXPECT_THAT(meta->heard, HasSubstr(R"(["photon_error",{"i":3,"s":"RoomJoinFailed"}])"));
  Broadcaster::Raise(BattleStarted{GameModeType::Deathmatch});
  StartBattle("BattleScene_Nowhere");
  game.scene.RunUntil([] { return Scenes::Active().name == LoadingScene::Name; });
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  EXPECT_EQ(Story(), "") << "after a battle that one could enter it is tried anew";
}

TEST_F(SessionTest, WithoutARoomsNameAnyThatFitsWillDo) {
  FollowInvite("");
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  EXPECT_THAT(Room::Current().Name(), testing::MatchesRegex("Cinderholt .{8}-.{4}-.{4}-.{4}-.{12}"));
}

void MakeRoom(TestPeer& host, const std::string& name) {
  const Properties properties{{"mapScene", "BattleScene_Test"}, {"mode", 0}, {"roomType", 1}};
  host.Say(Op::Enter, static_cast<std::uint8_t>(Enter::Create), name, std::uint8_t{8}, true, true,
           NestProperties(properties), std::string("Eve"), Bytes{});
}

TEST_F(SessionTest, ARandomLobbyIsForEight) {
  TestPeer host;
  const Properties properties{{"mapScene", "LobbyScene_Network_Scene"}, {"mode", -2}, {"roomType", 0}};
  host.Say(Op::Enter, static_cast<std::uint8_t>(Enter::Create), std::string("theirs"), std::uint8_t{8}, true, true,
           NestProperties(properties), std::string("Ann"), Bytes{});
  Room::Current().Leave();
  ASSERT_TRUE(game.scene.RunUntil([] { return Room::Current().Now() == Room::State::Lounge; }));
  auto& connection = dynamic_cast<ConnectionController&>(game.Connection());
  EXPECT_TRUE(connection.JoinRandomRoom(RoomType::Lobby, GameModeType::None, "LobbyScene_Network_Scene"));
  game.scene.Run(2);
  EXPECT_EQ(Room::Current().Name(), "theirs");
}

TEST_F(SessionTest, ALobbyWithoutSceneLeadsToAnother) {
  Room::Current().Leave();
  ASSERT_TRUE(game.scene.RunUntil([] { return Room::Current().Now() == Room::State::Lounge; }));
  auto& connection = dynamic_cast<ConnectionController&>(game.Connection());
  EXPECT_TRUE(connection.JoinRandomRoom(RoomType::Lobby, GameModeType::None, "LobbyScene_Nowhere"));
  EXPECT_TRUE(PressOk()) << game.scene.Log();
  EXPECT_EQ(Story(), "Join photon room failed\n");
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
}

TEST_F(SessionTest, AGuestMayBeInvitedBeforeTheRoomIsOpen) {
  PlayerPrefsWrapper::SetString("PlayerSnapshot", "another match's");
  FollowInvite("m-1");
  game.scene.Run(1.5);
  TestPeer host;
  MakeRoom(host, "m-1");
  EXPECT_TRUE(game.scene.RunUntil([] { return Room::Current().Name() == "m-1"; }, 5)) << game.scene.Log();
  EXPECT_EQ(PlayerPrefsWrapper::GetString("PlayerSnapshot", ""), "") << "points stay in their match";
  game.Connection().StartJoinLobbyRoom();
  ASSERT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  FollowInvite("m-1");
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  EXPECT_TRUE(game.Connection().WasRejoinedToPreviousMatch()) << "who comes back has his points";
  Broadcaster::Raise(CurrentMatchInfo{.GUID = "m-1", .State = CurrentMatchInfo::MatchStates::Game});
  Broadcaster::Raise(LocalPlayerArrived{});
  game.scene.Frames(5);
  EXPECT_THAT(meta->heard, HasSubstr(R"(["battle_join",{"t":)")) << "a bot makes room while he still loads";
  EXPECT_EQ(Story(), "");
}

TEST_F(SessionTest, AGuestLoadsTheBattleWhenItsHostHasLeftBefore) {
  TestPeer host;
  MakeRoom(host, "m-1");
  FollowInvite("m-1");
  ASSERT_TRUE(game.scene.RunUntil([] { return Room::Current().Name() == "m-1"; }));
  host.Say(Op::Master, Room::Current().Me().actor);
  game.scene.Frames(8);
  EXPECT_THAT(host.Heard(), HasSubstr("isLoading 1")) << "nobody shall hand the room to him yet";
  EXPECT_FALSE(Room::Current().IsMaster()) << "he gives it back";
  host.Leave();
  EXPECT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
}

// The server gives the match up 1 to 11 frames after it has invited the player.
TEST_F(SessionTest, AMatchThatEndsAsOneEntersLeadsBackToTheLobby) {
  TestPeer host;
  MakeRoom(host, "m-1");
  for (int frames = 1; frames < 12; ++frames) {
    FollowInvite(frames % 2 ? "m-1" : "gone");
    game.scene.Frames(frames);
    Matches().MatchDestroyed.Raise();
    ASSERT_TRUE(Reaches(RoomType::Lobby)) << frames << game.scene.Log();
    Broadcaster::Raise(BattleStarted{GameModeType::Deathmatch});  // else the player would be told of the next failure
  }
  EXPECT_EQ(Story(), "");
}

TEST_F(SessionTest, WhoeverLeadsALobbyKeepsNobodyOut) {
  StartBattle();
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  TestPeer eve;
  eve.Enter(Enter::JoinOrCreate, "lobby-1", "Eve");
  for (const char* level : {"", "BattleScene_Test", "Nowhere"}) {
    eve.Say(Op::Room, NestProperties({{"level", level}, {"mapScene", level}}), true, true);
    game.scene.Run(0.2);
    game.Connection().StartJoinLobbyRoom();
    game.scene.RunUntil([] { return Scenes::Active().name == LoadingScene::Name; });
    EXPECT_TRUE(Reaches(RoomType::Lobby)) << level << game.scene.Log();
  }
  EXPECT_EQ(Story(), "");
}

TEST_F(SessionTest, WhoLeadsLaterStaysInTheSceneAfterTheBattle) {
  TestScene::Put("Scenes/Winners.scene", "[]");
  StartBattle();
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  game.scene.Frames(30);
  TestPeer other;
  other.Enter(Enter::Join, Room::Current().Name(), "Eve");
  game.scene.Frames(30);
  Scenes::Load("Winners");
  Room::Current().SetMaster(*Room::Current().Player(Actor{2}));
  game.scene.Frames(10);
  EXPECT_FALSE(Room::Current().IsMaster());
  other.Leave();
  game.scene.Run(1);
  EXPECT_TRUE(Room::Current().IsMaster());
  EXPECT_THAT(meta->heard, HasSubstr("battle_master_chng")) << "who tells him of the bots";
  EXPECT_EQ(Scenes::Active().name, "Winners");
}

TEST_F(SessionTest, InThePauseAnotherPlayerLeadsTheRoom) {
  TestPeer away, peer;
  away.Enter(Enter::Join, "lobby-1", "Ada");
  away.Say(Op::Player, std::string("Ada"), NestProperties({{"isInPause", true}}));
  peer.Enter(Enter::Join, "lobby-1", "Eve");
  game.scene.Frames(10);
  EXPECT_TRUE(Room::Current().IsMaster());
  Engine::Current().Pause(true);
  game.scene.Frames(10);
  Engine::Current().Pause(false);
  game.scene.Frames(10);
  EXPECT_EQ(Room::Current().Master()->name, "Eve");
  EXPECT_FALSE(Room::Current().Me().properties.Get<bool>("isInPause"));
}

TEST_F(SessionTest, AFullLobbyLeadsToAnother) {
  StartBattle();
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  std::vector<std::unique_ptr<TestPeer>> crowd;  // of whom the meta server doesn't know
  while (crowd.size() < 8)
    crowd.emplace_back(std::make_unique<TestPeer>())->Enter(Enter::JoinOrCreate, "lobby-1", "Eve");
  game.Connection().StartJoinLobbyRoom();
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  EXPECT_NE(Room::Current().Name(), "lobby-1");
  EXPECT_EQ(Room::Current().Players().size(), 1u);
  EXPECT_EQ(Story(), "");
}

struct Loss {
  std::string_view name;
  void (*happen)(SessionTest& test);
  std::string_view story;  // what the player reads
};
void PrintTo(const Loss& loss, std::ostream* out) { *out << loss.name; }

struct LossTest : SessionTest, testing::WithParamInterface<Loss> {};

TEST_P(LossTest, HasAWayOn) {
  GetParam().happen(*this);
  ASSERT_TRUE(game.scene.RunUntil([] { return Scenes::Active().name == LoadingScene::Name; }, 30));
  if (!GetParam().story.empty()) EXPECT_TRUE(PressOk()) << game.scene.Log();
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  EXPECT_EQ(Story(), GetParam().story);
}

constexpr Loss Losses[] = {
    {"MetaServerSaysNo", [](SessionTest& test) { test.meta->rules->Announce("error", R"({"tp":"err_banned"})"); },
     "Unexpected error!\nCause: MetaServerError\nMeta error code: err_banned\n"},
    {"MetaServerSaysGoodbye", [](SessionTest& test) { test.meta->rules->Announce("disconnect", "{}"); },
     "Unexpected error!\nCause: DisconnectedByMetaServer\n"},
    {"MetaServerHasGivenUpWhoWasAway",
     [](SessionTest& test) {
       for (const bool isAway : {true, false}) Engine::Current().Pause(isAway);
       test.meta->rules->Announce("disconnect", "{}");
     },
     ""},
    {"MetaServerHasGivenUpWhoWasAwayForLong",
     [](SessionTest& test) {
       Engine::Current().Pause(true);
       test.game.scene.Run(21);
       Engine::Current().Pause(false);
       Broadcaster::Raise(MetaServerDisconnect{DisconnectCause::DisconnectedByMetaServer});
     },
     ""},
    {"MetaServerHasGivenUpWhoSlept",  // a closed laptop
     [](SessionTest&) {
       Engine::Current().Step(21);
       Broadcaster::Raise(MetaServerDisconnect{DisconnectCause::DisconnectedByMetaServer});
     },
     ""},
    {"MetaServerIsKilled", [](SessionTest& test) { test.KillMetaServer(); },
     "Unexpected error!\nCause: ClientSocketClose\n"},
    {"RoomServerIsKilled", [](SessionTest&) { Servers::Set("rooms", std::make_shared<backend::RoomServer>()); }, ""},
    {"MetaServersEndIsNoticedOnTheWayBack",
     [](SessionTest& test) {
       Broadcaster::On<LoadingQueueFinished>() += [&test] { test.KillMetaServer(); };
       Servers::Set("rooms", std::make_shared<backend::RoomServer>());
     },
     ""},
};
INSTANTIATE_TEST_SUITE_P(Kinds, LossTest, testing::ValuesIn(Losses),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(SessionTest, ASilentMetaServerIsNoticed) {
  game.scene.Run(40);
  EXPECT_EQ(Story(), "") << "it answers every five seconds";
  Engine::Current().Step(16);
  game.scene.Run(6);
  EXPECT_EQ(Story(), "") << "it was the game that stood still";
  meta->isDeaf = true;
  game.scene.Run(9);
  EXPECT_EQ(Story(), "");
  game.scene.Run(12);
  EXPECT_EQ(Story(), "Unexpected error!\nCause: ServerStatusReseiveError\n");
  EXPECT_TRUE(PressOk());
  game.scene.Run(5);
  EXPECT_EQ(Story(), "Unexpected error!\nCause: ExceptionOnConnect\n");

  meta->isDeaf = false;
  meta->rules->serverStatus = "maintenance";
  meta->rules->maintenanceTime = Clock::Utc() + 10;
  EXPECT_TRUE(PressOk());
  game.scene.Run(5);
  EXPECT_EQ(Story(), "The servers are down for maintenance.\nBack in {0}.\n");
  meta->rules->serverStatus = "ok";
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << "by itself, once the time is over";
}

TEST_F(SessionTest, WhoeverReadsThatAServerIsGoneIsLedNowhereMeanwhile) {
  Servers::Between().delay = 20;
  StartBattle();
  ASSERT_TRUE(game.scene.RunUntil([&] { return !story.empty(); }, 20)) << game.scene.Log();
  Servers::Between() = {};
  game.scene.Run(10);  // long enough for the server to lead the player into the battle
  EXPECT_EQ(Scenes::Active().name, LoadingScene::Name);
  EXPECT_TRUE(PressOk());
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
}

// One of the two servers is lost after the battle, before the player reads of the reward. With a delay the reward is
// still on its way then, and is lost, too.
TEST_F(SessionTest, WhoeverHasFoughtToTheEndIsPaidAndToldOfIt) {
  for (const auto& [isMetaServerSilent, delay] : {std::pair(true, 0.0), {false, 0.0}, {false, 0.05}}) {
    StartBattle();
    ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
    game.scene.Run(21);
    const int before = Profile().Resources().Soft;
    const EndBattlePresenter presenter;
    auto result = std::make_unique<BattleFinishedData>();
    result->RoomId = Room::Current().Name();
    EndBattleScene::SetData(std::move(result));
    meta->isDeaf = isMetaServerSilent;
    Servers::Between().delay = delay;
    Broadcaster::Raise(BattleFinished{EndBattleScene::LastBattleFinishedData()});
    if (isMetaServerSilent) {
      ASSERT_TRUE(game.scene.RunUntil([&] { return !story.empty(); }, 30)) << game.scene.Log();
      meta->isDeaf = false;
      EXPECT_TRUE(PressOk());
    } else {
      if (delay == 0) game.scene.Run(1);
      Servers::Set("rooms", std::make_shared<backend::RoomServer>());
      ASSERT_TRUE(game.scene.RunUntil([] { return Scenes::Active().name == LoadingScene::Name; }, 30));
    }
    ASSERT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
    EXPECT_GT(Profile().Resources().Soft, before);
    EXPECT_TRUE(game.scene.RunUntil([] { return bool(Scenes::FindNamed("take")); })) << game.scene.Log();
    game.scene.Run(2);
    EXPECT_EQ(TapOn("take"), "");
    game.scene.Run(3);
    EXPECT_FALSE(Gui().TryGet<RewardScreen>()) << "once";
  }
}

// If a battle begins before the player is told of the reward, that happens in the next lobby. `isLate`: the reward
// comes only once the lobby is open.
TEST_F(SessionTest, ARewardThatIsNotToldYetFollowsNobodyIntoTheNextBattle) {
  for (const bool isLate : {false, true}) {
    const auto bringReward = [] {
      auto result = std::make_unique<BattleFinishedData>();
      result->MatchReward = MatchReward{.StandardReward = {.Soft = 50}};
      EndBattleScene::SetData(std::move(result));
    };
    if (!isLate) bringReward();
    ASSERT_TRUE(game.scene.RunUntil([] { return bool(Gui().TryGet<LobbyScreen>()); })) << game.scene.Log();
    if (isLate) game.scene.Run(1), bringReward();
    FollowInvite("");
    ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
    game.scene.Run(3);
    std::string views;
    for (const Ref<GuiController>& view : Gui().GetAll<GuiController>()) views += NameOf(*view) + " ";
    EXPECT_EQ(views, "");
    game.Connection().StartJoinLobbyRoom();
    ASSERT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
    EXPECT_TRUE(game.scene.RunUntil([] { return TapOn("take").empty(); }, 10)) << "he is told there";
    game.scene.Run(3);
    game.Connection().StartJoinLobbyRoom();
    ASSERT_TRUE(game.scene.RunUntil([] { return Scenes::Active().name == LoadingScene::Name; }));
  }
}

TEST_F(SessionTest, WhoeverWaitsForALobbySeesIt) {
  StartBattle();
  ASSERT_TRUE(Reaches(RoomType::Game)) << game.scene.Log();
  const auto isSaid = [] { return bool(Scenes::FindNamed("_connectionElement")); };
  game.scene.Run(3);
  EXPECT_FALSE(isSaid());
  meta->isDeaf = true;
  game.Connection().StartJoinLobbyRoom();
  game.scene.Run(2);
  EXPECT_TRUE(isSaid());
  meta->isDeaf = false;
  game.Connection().StartJoinLobbyRoom();
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
  game.scene.Run(1);
  EXPECT_FALSE(isSaid());
}

struct ClosedServer final : Server {
  void Opened(int peer) override { drop(peer); }
  void Received(int, const Packet&) override {}
  void Closed(int) override {}
  void Step(double, double) override {}
};

TEST_F(SessionTest, WithoutRoomsThePlayerIsToldAfterOneSilentTry) {
  Servers::Set("rooms", std::make_shared<ClosedServer>());
  EXPECT_TRUE(game.scene.RunUntil([&] { return !story.empty(); })) << game.scene.Log();
  EXPECT_THAT(Story(), HasSubstr("Cause: ExceptionOnConnect"));
  game.scene.Frames(2);
  EXPECT_EQ(Scenes::FindNamed("loadingScreen")->Find<engine::CanvasGroup>()->Alpha(), 0) << "one can read it";
  Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  EXPECT_TRUE(PressOk());
  EXPECT_TRUE(Reaches(RoomType::Lobby)) << game.scene.Log();
}

TEST(FirstStart, GoesOnOnceThereAreServers) {
  const TemporaryFolder data;
  TestGame game;
  std::string told;
  Broadcaster::On<ErrorData>() += [&](const ErrorData& error) { told += error.Title; };
  game.Start();
  ASSERT_TRUE(game.scene.RunUntil([&] { return !told.empty(); }, 60));
  Servers::Set("meta", std::make_shared<TestServer>(data.Path(), "build/content"));
  Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  EXPECT_TRUE(game.scene.RunUntil([] { return TapOn("buttonsGroup/_okButton").empty(); }, 30));
  EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60)) << told << game.scene.Log();
}

// Bytes that the allocator has given out. It counts small and large blocks apart, and changes which size is large: so
// this adds both.
std::size_t BytesInUse() {
  const struct mallinfo2 all = mallinfo2();
  return all.uordblks + all.hblkhd;
}

#ifdef SANITIZED
constexpr int ManyTimes = 10;  // each is slow here, and the sanitizer reports leaks anyway
#else
constexpr int ManyTimes = 100;
#endif

TEST_F(SessionTest, ManyLossesLeakNothing) {
  const auto lose = [&](int times) {
    for (int i = 0; i < times; ++i) {
      Servers::Set("rooms", std::make_shared<backend::RoomServer>());
      ASSERT_TRUE(game.scene.RunUntil([] { return Room::Current().Now() != Room::State::Inside; }));
      ASSERT_TRUE(Reaches(RoomType::Lobby)) << i << game.scene.Log();
    }
    game.scene.Run(5);
    game.scene.Log();
    meta->heard = {};
    story = {};
  };
  lose(ManyTimes / 5);
  const std::size_t before = BytesInUse();
  lose(ManyTimes);
  EXPECT_LT(BytesInUse(), before + 100'000);
}

TEST_F(SessionTest, ShortPausesAreForgivenLongOnesBeginAnew) {
  const auto pause = [&](double seconds) {
    Engine::Current().Pause(true);
    game.scene.Run(seconds);
    const bool isInside = Room::Current().Now() == Room::State::Inside;
    Engine::Current().Pause(false);
    game.scene.Frames(3);
    EXPECT_EQ(Room::Current().Now() == Room::State::Inside, isInside);
    return isInside;  // whether the player still stood in the room as the pause ended
  };
  EXPECT_TRUE(pause(19.9));
  const auto isLost = [] { return Room::Current().Now() != Room::State::Inside; };
  EXPECT_FALSE(game.scene.RunUntil(isLost, 1)) << "it counts no longer";
  EXPECT_THAT(meta->heard, HasSubstr(R"(["player_pause",{"i":)"));
  EXPECT_FALSE(pause(20.5));
  EXPECT_TRUE(Reaches(RoomType::Lobby));
  EXPECT_EQ(Story(), "");
}

}  // namespace
}  // namespace game
