#include "engine/net/Room.h"

#include <gmock/gmock.h>

#include "backend/rooms/RoomServer.h"
#include "engine/assets/Asset.h"
#include "engine/net/NetObject.h"
#include "engine/testing/TestPeer.h"
#include "engine/testing/TestScene.h"

namespace engine {

namespace {

using testing::HasSubstr;
using testing::Not;

std::string story;
std::string TakeStory() { return std::exchange(story, ""); }

// A player's object: writes down what it hears, and sends a state.
struct Body : Component, NetCalls, NetState, NetCreated {
  void OnNetCreated(const NetValues& data) override { story += "created " + ToText(Nest(data)) + "; "; }
  void ListCalls(Calls& calls) override {
    calls.On<From::Anybody, &Body::Hit>();
    calls.On<From::Controller, &Body::Heal>();
  }
  void Hit(std::int32_t damage, const Caller& caller) {
    story += "hit " + std::to_string(damage) + " by " + std::to_string(caller.player.number) + "; ";
  }
  void Heal() { story += "healed; "; }
  void WriteState(ByteWriter& to) override { to.Put(health); }
  void ReadState(ByteReader& from) override { story += "state " + std::to_string(from.Get<std::int32_t>()) + "; "; }
  std::int32_t health = 100;
};
const Registered<Body> registered;

struct Gate : Component {
  void OnStart() override { story += "the gate starts; "; }
};
const Registered<Gate> registeredGate;

struct RoomTest : testing::Test {
  RoomTest() {
    TestScene::Put("Player.prefab",
                   R"({"name": "Player", "components": {"NetObject": {"observed": ["Body"]}, "Body": {}}})");
    TestScene::Put("Scenes/Arena.scene",
                   R"([{"name": "Door", "active": false, "components": {"NetObject": {"netId": 7}, "Body": {}}},
                       {"components": {"Gate": {}}}])");
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    Listen();
    story.clear();
  }
  void Listen() {
    const auto tell = [](Event<>& event, std::string text) { event += [text] { story += text + "; "; }; };
    tell(room.Connected, "connected"), tell(room.CameToLounge, "lounge"), tell(room.Entered, "entered");
    tell(room.CreateFailed, "not created"), tell(room.JoinFailed, "not joined"),
        tell(room.RandomJoinFailed, "none found");
    const auto tellCause = [](Event<int>& event, std::string text) {
      event += [text](int cause) { story += text + " " + std::to_string(cause) + "; "; };
    };
    tellCause(room.Lost, "lost"), tellCause(room.ConnectFailed, "not connected");
    const auto tellPlayer = [](Event<RoomPlayer&>& event, std::string text) {
      event += [text](RoomPlayer& player) { story += player.name + " " + text + "; "; };
    };
    tellPlayer(room.PlayerEntered, "came"), tellPlayer(room.PlayerLeft, "left");
    tellPlayer(room.PlayerChanged, "changed"), tellPlayer(room.MasterSwitched, "is master");
    room.LevelLoading += [](std::shared_ptr<SceneLoad> load) { story += load ? "loading; " : "nothing to load; "; };
    room.Raised += [](std::uint8_t code, const NetValues& content, const Caller& from) {
      story += "event " + std::to_string(code) + ToText(Nest(content)) + " from " + std::to_string(from.player.number) +
               "; ";
    };
  }
  void EnterAlone() {
    room.SetMyName("Ann");
    room.Connect(TestPeer::version);
    scene.Run(0.2);
    room.Create("r", {});
    scene.Run(0.2);
    story.clear();
  }
  TestPeer EnterAfter(std::string name) {
    TestPeer peer;
    peer.Enter(Enter::Join, "r", std::move(name));
    scene.Run(0.2);
    peer.Heard();
    story.clear();
    return peer;
  }

  TestScene scene;
  Room& room = Room::Current();
};

TEST_F(RoomTest, EventsFollowOperationsAndNeverComeInsideThem) {
  EXPECT_FALSE(room.Create("r", {}));
  EXPECT_TRUE(room.Connect(TestPeer::version));
  EXPECT_EQ(TakeStory(), "");
  scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "connected; lounge; ");
  EXPECT_TRUE(room.Join("r"));
  EXPECT_FALSE(room.Join("r")) << "on its way";
  scene.Run(0.2), room.JoinRandom({{"mode", 3}}, 0);
  scene.Run(0.2), room.Create("r", {.most = 3, .properties = {{"mode", 3}}});
  scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "not joined; none found; entered; ");
  EXPECT_EQ(room.Name(), "r");
  EXPECT_EQ(room.Settings().properties.Get<int>("mode"), 3);
  EXPECT_EQ(room.Settings().most, 3);
  EXPECT_TRUE(room.IsMaster());
  EXPECT_TRUE(room.Leave());
  scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "lounge; ");
  EXPECT_EQ(room.Name(), "");
  EXPECT_TRUE(room.JoinOrCreate("s", {}));
  scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "entered; ");
  Servers::Set("rooms", std::shared_ptr<Server>()), scene.Frames();
  EXPECT_EQ(TakeStory(), "lost 1040; ");
  room.Connect(TestPeer::version);
  scene.Frames();
  EXPECT_EQ(TakeStory(), "not connected 1023; ");
}

TEST_F(RoomTest, TheOthersHearOfEachChange) {
  EnterAlone();
  TestPeer ben = EnterAfter("Ben");
  const std::pair<std::function<void()>, const char*> changes[] = {
      {[&] { room.SetMyName("Zoe"); }, " Zoe ()\n"},
      {[&] {
         room.SetMyProperties({{"team", 1}});
       },
       " Zoe (team 1)\n"},
      {[&] { room.ClearMyProperties(); }, " Zoe (team -)\n"},
      {[&] {
         room.SetProperties({{"mode", 3}});
       },
       " (mode 3) 1 1\n"},
      {[&] { room.SetVisible(false); }, " () 1 0\n"},
      {[&] { room.SetOpen(false); }, " () 0 0\n"},
      {[&] { room.SetMaster(*room.Player({2})); }, "Master #2\n"},
  };
  for (const auto& [change, heard] : changes) {
    change(), scene.Run(0.2);
    EXPECT_THAT(ben.Heard(), testing::EndsWith(heard));
  }
}

TEST_F(RoomTest, PlayersComeChangeAndLeave) {
  EnterAlone();
  TestPeer ben;
  ben.Enter(Enter::Join, "r", "Ben"), scene.Run(0.2);
  ben.Say(Op::Player, std::string("Bo"), NestProperties({{"team", 2}}));
  room.SetMyProperties({{"team", 1}}), scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "Ben came; Ann changed; Bo changed; ");
  EXPECT_EQ(room.Player({2})->properties.Get<int>("team"), 2);
  EXPECT_THAT(ben.Heard(), HasSubstr("Player #1 user-1 Ann (team 1)"));
  ben.Say(Op::Player, std::string("Bo"), NestProperties({{"team", std::monostate()}})), scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "Bo changed; ");
  EXPECT_TRUE(room.Player({2})->properties.empty()) << "he has left his team";
  room.SetProperties({{"mode", 3}}), room.SetMaster(*room.Player({2}));
  EXPECT_FALSE(room.IsMaster());
  scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "Bo is master; ");
  ben.Say(Op::Room, NestProperties({{"map", 4}}), true, true), scene.Run(0.1);
  EXPECT_EQ(room.Settings().properties, (Properties{{"map", 4}, {"mode", 3}}));
  ben.Say(Op::Spawn, std::vector<std::int32_t>{200001}, std::uint8_t{0}, std::string("Player"), Vec3(1, 2, 3),
          FromEuler({0, 90, 0}), Nest({6}));
  scene.Run(0.1);
  const auto body = NetObject::Find(200001);
  ASSERT_TRUE(body);
  EXPECT_EQ(body->Object().Position(), Vec3(1, 2, 3));
  EXPECT_NEAR(body->Object().Forward().x, 1, 1e-5f);
  ben.Leave(), scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "created (6); Ann is master; Bo left; ");
  EXPECT_FALSE(body);
  EXPECT_EQ(room.Players(), std::vector<Ref<RoomPlayer>>{room.Me()});
}

TEST_F(RoomTest, AListenerMayHangUpWhileOthersAreStillTold) {
  EnterAlone();
  room.PlayerEntered += [this](RoomPlayer& player) {
    const Ref<RoomPlayer> newcomer = player;
    room.Disconnect();
    story += newcomer ? "is still there; " : "is gone; ";
  };
  room.PlayerEntered += [](RoomPlayer& player) { story += "goodbye, " + player.name + "; "; };
  TestPeer ben;
  ben.Enter(Enter::Join, "r", "Ben"), scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "Ben came; is gone; goodbye, Ben; ");
}

TEST_F(RoomTest, CallsRunWhereTheyShouldAndRefuseTheRest) {
  EnterAlone();
  TestPeer ben = EnterAfter("Ben");
  const auto mine = NetObject::Create("Player", Vec3(0), Quat(1, 0, 0, 0), {5})->Find<NetObject>();
  EXPECT_TRUE(mine->IsMine());
  mine->Call<&Body::Hit>(To::All, 10), mine->Call<&Body::Hit>(To::Others, 11), mine->Call<&Body::Hit>(To::Master, 12);
  EXPECT_EQ(TakeStory(), "created (5); hit 10 by 1; hit 12 by 1; ");
  mine->Call<&Body::Hit>(To::AllInOrder, 13);
  EXPECT_EQ(TakeStory(), "");
  scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "hit 13 by 1; ");
  mine->Call<&Body::Hit>(room.Me(), 14), room.Raise(5, To::Master, {15});
  EXPECT_EQ(TakeStory(), "hit 14 by 1; event 5(15) from 1; ");
  room.Raise(5, To::All, {16}), room.Raise(5, To::Others, {17}), room.Raise(5, To::AllInOrder, {18});
  EXPECT_EQ(TakeStory(), "event 5(16) from 1; ");
  scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "event 5(18) from 1; ");
  const std::string heard = ben.Heard();
  EXPECT_THAT(heard, HasSubstr("[100001] 0 Player - - (5)\nCall #1"));
  EXPECT_THAT(heard, Not(HasSubstr("(12)")));

  scene.Log();
  ben.Call(100001, To::All, "Heal");
  ben.Call(100001, To::All, "Hit", {"ten"});
  ben.Call(100001, To::All, "Fly");
  ben.Call(123456, To::All, "Hit", {1});
  ben.Say(Op::Call, 100001, std::uint8_t{1}, Actor{}, std::string("Hit"), Bytes{99});
  ben.Call(100001, To::All, "Hit", {14});
  ben.Say(Op::Destroy, 100001);
  scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "hit 14 by 2; ");
  EXPECT_EQ(scene.Log(),
            "Warning: Call \"Heal\" is dropped: player 2 has no right to send it\n"
            "Warning: Call \"Hit\" is dropped: player 2 sent other arguments\n"
            "Warning: Call \"Fly\" is dropped: player 2 sent it to something that doesn't know it\n"
            "Warning: Player 2 (Ben) sent a call that can't be read\n");
}

TEST_F(RoomTest, ThingsAreTakenAndGivenBackAndGoForAll) {
  TestScene::Put("Chest.prefab", R"({"components": {"NetObject": {}}, "children": [
                                     {"name": "Lid", "components": {"NetObject": {}}}]})");
  EnterAlone();
  room.Raise(5, To::OthersKept, {1}, /*about=*/7), room.ForgetEvents(7);
  scene.Run(0.1);
  TestPeer ben;
  ben.Enter(Enter::Join, "r", "Ben"), scene.Run(0.2);
  EXPECT_THAT(ben.Heard(), Not(HasSubstr("Event"))) << "what is over isn't told to who comes later";

  const Ref<SceneObject> chest = NetObject::Create("Chest", Vec3(0), Quat(1, 0, 0, 0), {}, Owned::ByWhoNeedsIt);
  const Ref<NetObject> whole = chest->Find<NetObject>(), lid = chest->FindChild("Lid")->Find<NetObject>();
  EXPECT_EQ(lid, NetObject::Find(whole->netId + 1)) << "each part is reached";
  EXPECT_TRUE(whole->IsMine()) << "what nobody has is the master's";
  scene.Run(0.1);
  ben.Say(Op::Owner, whole->netId, Actor{2}), scene.Run(0.1);
  EXPECT_FALSE(whole->IsMine());
  ben.Say(Op::Owner, whole->netId, Actor{}), scene.Run(0.1);
  whole->SetOwner(room.Me().actor), scene.Run(0.1);
  EXPECT_THAT(ben.Heard(), testing::EndsWith(" 100001 #1\n"));
  lid->DestroyForAll(), scene.Run(0.1);
  EXPECT_FALSE(chest) << "with all that came with it";
  EXPECT_THAT(ben.Heard(), testing::EndsWith(" 100001\n"));
}

TEST_F(RoomTest, StatesComeFromTheControllerOnlyAndInOrder) {
  EnterAlone();
  TestPeer ben = EnterAfter("Ben");
  ben.Spawn({200001}, false, "Player"), scene.Run(0.1);
  NetObject::Create("Player", Vec3(0), Quat(1, 0, 0, 0));
  story.clear();
  const auto say = [&](std::uint32_t number, std::int32_t id, std::uint8_t health) {
    ben.SayState(id, {{health, 0, 0, 0}}, number), scene.Frames();
  };
  say(2, 200001, 50), say(4, 200001, 60), say(3, 200001, 70), say(5, 100001, 1), say(6, 999, 1);
  EXPECT_EQ(TakeStory(), "state 50; state 60; ");
  NetObject::Find(200001)->DestroyForAll(), scene.Frames();
  EXPECT_TRUE(NetObject::Find(200001)) << "only he can end what is his";
  ben.Heard();
  scene.Run(1);
  const std::string heard = ben.Heard();
  EXPECT_NEAR(std::ranges::count(heard, '\n'), 10, 1) << heard;
}

TEST_F(RoomTest, TheOthersSeeAllMoveThatIsMine) {
  Scenes::Load("Arena"), scene.Frames(2);
  EnterAlone();
  TestPeer ben = EnterAfter("Ben");
  const auto door = NetObject::Find(7);
  door->observed = {"Body"};
  const auto create = [](Owned owned) { return NetObject::Create("Player", Vec3(0), Quat(1, 0, 0, 0), {}, owned); };
  const std::pair<const char*, Ref<SceneObject>> things[] = {{"player", create(Owned::ByMe)},
                                                             {"bot", create(Owned::ByRoom)},
                                                             {"ball", create(Owned::ByWhoNeedsIt)},
                                                             {"door", door->Object()}};
  for (const auto& [name, thing] : things) thing->SetActive(false);
  for (const auto& [name, thing] : things) {
    scene.Run(0.2), ben.Heard();
    thing->SetActive(true), scene.Run(0.2);
    EXPECT_THAT(ben.Heard(), HasSubstr("State")) << name;
    thing->SetActive(false);
  }
}

TEST_F(RoomTest, WhoCameTooLateForAStateAsksForTheWhole) {
  EnterAlone();
  TestPeer ben = EnterAfter("Ben");
  for (int i = 0; i < 5; ++i) ben.SayState(200001, {{50, 0, 0, 0}});
  scene.Run(0.1);
  ben.Spawn({200001}, false, "Player");
  scene.Run(0.1);
  ben.Heard();
  story.clear();
  ben.SayState(200001, {{50, 0, 0, 0}}), ben.SayState(200001, {{50, 0, 0, 0}}), scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "");
  EXPECT_THAT(ben.Heard(), HasSubstr("SendWholeState"));
}

TEST_F(RoomTest, CopiesFromAnEarlierRoomDontMeddleWithTheNext) {
  EnterAlone();
  const auto old = NetObject::Create("Player", Vec3(0), Quat(1, 0, 0, 0))->Find<NetObject>();
  room.Leave();
  scene.Run(0.2);
  TestPeer ben;
  ben.Enter(Enter::Create, "s", "Ben"), scene.Run(0.2);
  room.Join("s");
  scene.Run(0.2);
  EXPECT_EQ(room.Players().back()->name, "Ann") << "who came last";
  ben.Heard();
  story.clear();
  ben.Spawn({100001}, false, "Player"), ben.Call(100001, To::All, "Hit", {1}), scene.Run(0.5);
  EXPECT_EQ(TakeStory(), "created (); hit 1 by 1; ");
  EXPECT_TRUE(old && NetObject::Find(100001) && NetObject::Find(100001) != old);
  EXPECT_THAT(ben.Heard(), Not(HasSubstr("State")));
}

TEST_F(RoomTest, OthersAreSeenToMoveInEachRoom) {
  EnterAlone();
  const auto see = [&](const char* place, std::uint32_t number) {
    TestPeer other;
    other.Enter(Enter::Join, place, "Ben");
    scene.Run(0.2);
    other.Spawn({200001}, false, "Player");
    scene.Run(0.1);
    story.clear();
    other.SayState(200001, {{50, 0, 0, 0}}, number);
    scene.Run(0.1);
    EXPECT_EQ(TakeStory(), "state 50; ") << place;
  };
  see("r", 1000);
  room.Leave();
  scene.Run(0.2);
  room.Create("s", {});
  scene.Run(0.2);
  see("s", 1);
}

TEST_F(RoomTest, WhatComesWhileALevelLoadsWaitsForIt) {
  TestPeer ben;
  ben.Enter(Enter::Create, "r", "Ben");
  ben.Say(Op::Room, NestProperties({{"level", "Arena"}}), true, true);
  ben.Call(7, To::AllKept, "Hit", {1});
  room.Entered += [&] { room.LoadLevel("Arena"); };
  room.Connect(TestPeer::version);
  scene.Run(0.2);
  story.clear();
  std::shared_ptr<SceneLoad> load;
  room.LevelLoading += [&](std::shared_ptr<SceneLoad> started) {
    load = started;
    load->allowActivation = false;
  };
  room.Join("r");
  scene.Run(0.2);
  ben.Call(7, To::All, "Hit", {2}), scene.Run(0.2);
  EXPECT_EQ(TakeStory(), "entered; loading; ");
  load->allowActivation = true;
  scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "the gate starts; hit 1 by 1; hit 2 by 1; ") << "an object that isn't active hears them too";

  room.LoadLevel("Test");
  ben.Call(7, To::All, "Hit", {3});
  scene.Run(0.1);
  Servers::Set("rooms", std::shared_ptr<Server>()), scene.Run(0.1);
  EXPECT_EQ(TakeStory(), "loading; lost 1040; ") << "the end doesn't wait";
}

TEST_F(RoomTest, ALevelThatNobodyWaitsForDoesntOpen) {
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"the connection is lost", [] { Servers::Set("rooms", std::shared_ptr<Server>()); }},
      {"one leaves", [&] { room.Leave(); }},
  };
  for (const auto& [why, leave] : ways) {
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    EnterAlone();
    const std::shared_ptr<SceneLoad> load = room.LoadLevel("Arena");
    load->allowActivation = false;
    scene.Frames(), leave(), scene.Frames(5);
    load->allowActivation = true;
    scene.Run(0.5);
    EXPECT_NE(Scenes::Active().name, "Arena") << why;
  }
}

TEST_F(RoomTest, AThingOfTheSceneIsFoundAgainOnceItsDoubleHasGone) {
  Scenes::Load("Arena"), scene.Frames(2);
  const auto door = NetObject::Find(7);
  TestScene::Put("Scenes/Annex.scene", R"([{"name": "Gate", "components": {"NetObject": {"netId": 7}}}])");
  scene.Log();
  Scenes::Load("Annex", LoadMode::Additive), scene.Frames(2);
  EXPECT_EQ(scene.Log(), "Error: Two things of the open scenes have the netId 7: only Gate hears the others\n");
  Scenes::Unload("Annex"), scene.Frames(2);
  EXPECT_TRUE(door && NetObject::Find(7) == door);
}

TEST_F(RoomTest, BadWeatherNeitherStopsNorDoublesAnything) {
  EnterAlone();
  TestPeer ben = EnterAfter("Ben");
  const auto mine = NetObject::Create("Player", Vec3(0), Quat(1, 0, 0, 0))->Find<NetObject>();
  Servers::Between() = {.delay = 0.12, .jitter = 0.04, .loss = 0.05f};
  std::string expected, heard;
  for (int i = 0; i < 300; ++i) {
    if (i == 100) Servers::Between().loss = 1;
    if (i == 160) Servers::Between().loss = 0.05f;  // after three seconds of silence
    mine->Call<&Body::Hit>(To::Others, i);
    expected += "(" + std::to_string(i) + ")\n";
    scene.Run(0.05);
    heard += ben.Heard();
  }
  scene.Run(5), heard += ben.Heard();
  std::string calls;
  for (std::size_t at = heard.find("Hit "); at != heard.npos; at = heard.find("Hit ", at)) {
    at += 4;
    calls += heard.substr(at, heard.find('\n', at) - at + 1);
  }
  EXPECT_EQ(calls, expected);
  EXPECT_NEAR(room.Ping(), 240, 100);
}

}  // namespace

}  // namespace engine
