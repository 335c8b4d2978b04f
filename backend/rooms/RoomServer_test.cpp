#include "backend/rooms/RoomServer.h"

#include <gmock/gmock.h>

#include <numeric>

#include "engine/testing/PacketText.h"

namespace backend {

namespace {

using engine::Actor;
using engine::Bytes;
using engine::Enter;
using engine::Op;
using engine::Owned;
using engine::To;
using testing::HasSubstr;
using testing::Not;
using Ids = std::vector<std::int32_t>;

// The server alone; everything it says goes into one story.
struct RoomServerTest : testing::Test {
  RoomServerTest() {
    server.send = [this](int peer, const engine::Packet& packet) {
      story += "\n" + std::to_string(peer) + "< " + engine::PacketText(packet.bytes);
    };
    server.drop = [this](int peer) { story += "\n" + std::to_string(peer) + " dropped"; };
    server.closed = [this](const std::string& room) { story += "\n" + room + " closed"; };
  }

  template <class... V> void Say(int peer, Op op, V... values) {
    server.Received(peer, {engine::Channel::Ordered, engine::MakePacket(op, std::move(values)...)});
  }
  void Come(int peer, const std::string& version = "1") {
    server.Opened(peer);
    Say(peer, Op::Hello, version);
    story.clear();
  }
  void Enter(int peer, engine::Enter how, const std::string& room, bool open = true, const Bytes& properties = {}) {
    Say(peer, Op::Enter, static_cast<std::uint8_t>(how), room, std::uint8_t{8}, open, true, properties,
        std::string("p") + std::to_string(peer), Bytes{});
  }
  void Spawn(int peer, Ids ids, Owned owned, const std::string& name) {
    Say(peer, Op::Spawn, std::move(ids), static_cast<std::uint8_t>(owned), name, engine::Vec3(0),
        engine::Quat(1, 0, 0, 0), Bytes{});
  }
  void Call(int peer, int id, To to, const std::string& name) {
    Say(peer, Op::Call, id, static_cast<std::uint8_t>(to), Actor{}, name, Bytes{});
  }
  std::string Story() { return std::exchange(story, {}); }

  RoomServer server;
  double now = 0;
  std::string story;
};

TEST_F(RoomServerTest, RoomsAreEnteredByNameAndVersion) {
  Come(1), Come(2), Come(3, "2");
  Enter(2, Enter::Join, "r");
  EXPECT_EQ(Story(), "\n2< Refused 1 there is none");
  Enter(1, Enter::Create, "r", false);
  EXPECT_EQ(Story(), "\n1< Player #1 user-1 p1 ()\n1< Entered r #1 #1 8 0 1 ()");
  Enter(2, Enter::Create, "r");
  Enter(2, Enter::Join, "r");
  EXPECT_EQ(Story(), "\n2< Refused 0 there is one of that name\n2< Refused 1 it is closed");
  Say(1, Op::Room, engine::NestProperties({{"mode", 3}}), true, false);
  Enter(2, Enter::Random, "");
  EXPECT_EQ(Story(), "\n2< Refused 3 there is none") << "it is hidden";
  Say(1, Op::Room, engine::NestProperties({}), true, true);
  Enter(2, Enter::Random, "", /*open=*/true, engine::NestProperties({{"mode", 4}}));
  EXPECT_EQ(Story(), "\n2< Refused 3 there is none") << "of that mode";
  Enter(3, Enter::Random, "");
  EXPECT_EQ(Story(), "\n3< Refused 3 there is none") << "another version";
  Enter(2, Enter::Random, "");
  EXPECT_EQ(Story(),
            "\n1< Player #2 user-2 p2 ()"
            "\n2< Player #1 user-1 p1 ()\n2< Player #2 user-2 p2 ()\n2< Entered r #2 #1 8 1 1 (mode 3)");
}

TEST_F(RoomServerTest, AFullRoomLetsNobodyInUntilSomebodyLeaves) {
  for (int peer = 1; peer <= 9; ++peer) Come(peer), Enter(peer, Enter::JoinOrCreate, "r");
  EXPECT_EQ(Story(), "\n9< Refused 2 it is full");
  Enter(9, Enter::Random, "");
  EXPECT_EQ(Story(), "\n9< Refused 3 there is none");
  server.Closed(3), Story();
  Enter(9, Enter::Join, "r");
  EXPECT_THAT(Story(), HasSubstr("9< Entered r #9"));
}

TEST_F(RoomServerTest, NoRoomTakesACrowd) {
  for (const std::uint8_t most : {0, 255}) {
    for (int peer = 1; peer <= 9; ++peer) {
      Come(peer);
      Say(peer, Op::Enter, static_cast<std::uint8_t>(Enter::JoinOrCreate), std::string("r"), most, true, true, Bytes{},
          std::string("p"), Bytes{});
    }
    EXPECT_EQ(Story(), "\n9< Refused 2 it is full");
    for (int peer = 1; peer <= 9; ++peer) server.Closed(peer);
  }
}

TEST_F(RoomServerTest, WhoComesLateHearsWhatTheOthersHeardOfWhatIsStillThere) {
  Come(1), Come(2), Come(3);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r");
  Spawn(1, {100001}, Owned::ByMe, "Player");
  Spawn(1, {100002}, Owned::ByRoom, "Bot");
  Call(1, 100001, To::AllKept, "InitRPC");
  Call(1, 100002, To::AllKept, "InitBotRPC");
  Call(1, 100002, To::All, "Shout");
  Call(1, 7, To::OthersKept, "OpenDoor");
  for (const auto& [peer, about] : {std::pair(1, 7), {2, 7}, {1, 9}})
    Say(peer, Op::Event, about, static_cast<std::uint8_t>(To::OthersKept), Actor{}, std::uint8_t{1}, Bytes{});
  Say(1, Op::Forget, 7);  // both events about 7 go, the call stays
  Say(2, Op::Forget, 9);  // the event was raised by another player
  Say(1, Op::Destroy, 8);
  Story();
  server.Closed(1);
  EXPECT_EQ(Story(), "\n2< Master #2\n2< Destroy #0 0 3 100001\n2< Gone #1");
  Enter(3, Enter::Join, "r");
  EXPECT_EQ(Story(),
            "\n2< Player #3 user-3 p3 ()"
            "\n3< Player #2 user-2 p2 ()\n3< Player #3 user-3 p3 ()\n3< Entered r #3 #2 8 1 1 ()"
            "\n3< Spawn #1 0 3 [100002] 1 Bot - - ()"
            "\n3< Call #1 0 3 100002 6 #0 InitBotRPC ()"
            "\n3< Call #1 0 3 7 5 #0 OpenDoor ()"
            "\n3< Event #1 0 3 9 5 #0 1 ()"
            "\n3< Destroy #1 0 3 8")
      << "with the rights that the old master had";
}

TEST_F(RoomServerTest, NobodyDoesWhatOnlyOthersMay) {
  Come(1), Come(2);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r");
  Spawn(1, {100001, 100002}, Owned::ByMe, "Player");
  Story();
  Spawn(2, {100003}, Owned::ByMe, "Player");  // another player's id
  Spawn(2, {200001, 200001}, Owned::ByMe, "Player");
  Ids tooMany(100);
  std::iota(tooMany.begin(), tooMany.end(), 200001), Spawn(2, std::move(tooMany), Owned::ByMe, "Player");
  Spawn(1, {100001}, Owned::ByMe, "Player");  // is there already
  Say(2, Op::Destroy, 100001);
  Say(1, Op::Destroy, 100002);  // isn't the root of what was created
  Say(2, Op::Destroy, 7);       // belongs to the scene
  Spawn(2, {200001}, Owned::ByMe, "Player"), Story();
  Say(1, Op::Destroy, 200001);  // from the master, but the object is another player's
  Say(1, Op::Owner, 200001, Actor{1});
  Say(2, Op::Owner, 7, Actor{2});
  Say(2, Op::Room, engine::NestProperties({{"level", std::string("Nowhere")}}), false, true);
  Say(2, Op::Call, 100001, std::uint8_t{99}, Actor{}, std::string("X"), Bytes{});
  Call(2, 300001, To::All, "Unknown");
  Say(2, Op::Destroy, std::string("100001"));
  EXPECT_EQ(Story(), "");
  Call(2, 100001, To::All, "AddDamageRPC");
  EXPECT_EQ(Story(), "\n1< Call #2 0 0 100001 1 #0 AddDamageRPC ()") << "still served, and without a right";
  server.Received(2, {engine::Channel::Ordered, "\1\7\xff"});
  EXPECT_EQ(Story(), "\n2 dropped\n1< Destroy #0 0 3 200001\n1< Gone #2");
  Come(3, "2"), Enter(3, Enter::Create, "r"), Story();
  for (const int peer : {3, 1, 1}) Say(peer, Op::Room, engine::NestProperties({}), false, false);
  EXPECT_EQ(Story(), "\nr closed") << "once";
}

TEST_F(RoomServerTest, WhatIsForWhoNeedsItChangesHands) {
  constexpr std::int32_t Ball = 100001, Boss = 100002;
  Come(1), Come(2), Come(3);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r"), Enter(3, Enter::Join, "r");
  Spawn(1, {Ball}, Owned::ByWhoNeedsIt, "Ball"), Spawn(1, {Boss}, Owned::ByRoom, "Boss");
  Call(1, Ball, To::AllKept, "Paint");
  Story();
  Say(2, Op::Owner, Boss, Actor{2});
  Say(2, Op::Owner, Ball, Actor{3});  // a player can't take the ball for somebody else
  EXPECT_EQ(Story(), "");
  Say(2, Op::Owner, Ball, Actor{2});
  for (const int late : {3, 1}) Say(late, Op::Owner, Ball, Actor{late});  // too late: player 2 has the ball
  Say(3, Op::Owner, Ball, Actor{});
  EXPECT_EQ(Story(), "\n1< Owner #2 0 1 100001 #2\n3< Owner #2 0 1 100001 #2");
  Call(1, Ball, To::Controller, "Kick");
  EXPECT_EQ(Story(), "\n2< Call #1 0 2 100001 4 #0 Kick ()");
  Come(4), Enter(4, Enter::Join, "r");
  EXPECT_THAT(Story(), HasSubstr("4< Owner #2 0 1 100001 #2"));
  Say(2, Op::Owner, Ball, Actor{}), Story();
  Come(5), Enter(5, Enter::Join, "r");
  EXPECT_THAT(Story(), AllOf(HasSubstr(" Ball "), HasSubstr("Paint"), Not(HasSubstr("Owner")))) << "as it is now";
  Say(3, Op::Owner, Ball, Actor{3}), Story();
  server.Closed(3);
  EXPECT_THAT(Story(), HasSubstr("1< Destroy #0 0 3 100001")) << "it goes with him";
}

TEST_F(RoomServerTest, ANewLevelHasAllItsObjectsAgain) {
  Come(1), Come(2);
  Enter(1, Enter::Create, "r");
  Say(1, Op::Destroy, 8);
  Say(1, Op::Room, engine::NestProperties({{"level", std::string("Next")}}), true, true);
  Story();
  Enter(2, Enter::Join, "r");
  EXPECT_EQ(Story().find("Destroy"), std::string::npos);
}

// The master's link is open, but no states of its objects come: a player whose game runs becomes the master.
TEST_F(RoomServerTest, AMasterWhoseGameStandsStillIsReplaced) {
  Come(1), Come(2), Come(3);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r"), Enter(3, Enter::Join, "r");
  const auto play = [&](std::initializer_list<int> players, double seconds) {
    Story();
    for (const double end = now + seconds; now < end;) {
      server.Step(now += 0.1, 0);
      for (const int player : players) server.Received(player, {engine::Channel::Newest, MakePacket(Op::State)});
    }
    return Story();
  };
  const std::string replaced = "1< Master #3\n2< Master #3\n3< Master #3";
  EXPECT_THAT(play({3}, 20), Not(HasSubstr("Master"))) << "it is still loading";
  EXPECT_THAT(play({1, 3}, 20), Not(HasSubstr("Master")));
  EXPECT_THAT(play({3}, 4), Not(HasSubstr("Master")));
  EXPECT_THAT(play({3}, 2), HasSubstr(replaced));
  EXPECT_THAT(play({1, 3}, 20), Not(HasSubstr("Master"))) << "the former one is back, as a guest";
  Come(4), Enter(4, Enter::Join, "r"), play({3, 4}, 2);
  Say(3, Op::Leave);
  EXPECT_THAT(Story(), HasSubstr("4< Master #4")) << "the games of 1 and 2 stand still";
}

TEST_F(RoomServerTest, WhoCantHandTheRoomOnIsToldWhoLeadsIt) {
  Come(1), Come(2);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r");
  Story();
  Say(1, Op::Master, Actor{3});  // this player has just left
  Say(2, Op::Master, Actor{2});
  EXPECT_EQ(Story(), "\n1< Master #1\n2< Master #1");
  Say(1, Op::Master, Actor{2});
  EXPECT_EQ(Story(), "\n1< Master #2\n2< Master #2") << "and all hear of it when he can";
}

TEST_F(RoomServerTest, WhoeverComesAgainAndAgainLeavesNoMoreThanOne) {
  Come(1);
  Enter(1, Enter::Create, "r");
  Call(1, 7, To::AllKept, "Score");
  for (int visit = 0; visit < 5; ++visit) {
    Come(2), Enter(2, Enter::Join, "r");
    for (int i = 0; i < 900; ++i) server.Step(now += 0.01, 0), Call(2, 7, To::AllKept, "X");
    server.Closed(2);
  }
  Come(3), Enter(3, Enter::Join, "r");
  const std::string heard = Story();
  EXPECT_THAT(heard, HasSubstr("3< Call #1 0 3 7 6 #0 Score"));
  EXPECT_LT(std::ranges::count(heard, '\n'), 1100);
}

TEST_F(RoomServerTest, WhatIsOneTooManyIsGoneForWhoMadeIt) {
  Come(1), Come(2);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r");
  for (int i = 1; i <= 20; ++i) server.Step(now += 0.1, 0), Spawn(2, {200000 + i}, Owned::ByMe, "Grenade");
  Story();
  Spawn(2, {200021}, Owned::ByMe, "Grenade");
  EXPECT_EQ(Story(), "\n2< Destroy #0 2 3 200021");
  Spawn(2, {200022}, Owned::ByRoom, "Bot");
  EXPECT_EQ(Story(), "\n2< Destroy #0 2 3 200022") << "he doesn't lead the room any more, and hears of it only now";
  Say(2, Op::Destroy, 200001), Spawn(2, {200022}, Owned::ByMe, "Grenade");
  EXPECT_THAT(Story(), HasSubstr("1< Spawn #2 2 1 [200022]"));
}

TEST_F(RoomServerTest, WhoeverHasLedAnotherRoomMayBringHimselfIn) {
  Come(1), Come(2);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Create, "his own");
  for (int i = 1; i <= 60; ++i) Spawn(2, {100000 + i}, Owned::ByRoom, "Shell");
  Say(2, Op::Leave), Enter(2, Enter::Join, "r");
  Story();
  Spawn(2, {200001}, Owned::ByMe, "Player");
  EXPECT_THAT(Story(), HasSubstr("1< Spawn #2"));
}

TEST_F(RoomServerTest, NewcomersAreToldLittleOfEachPlayer) {
  Come(1), Come(2);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r");
  for (int i = 0; i < 20; ++i) {
    const Bytes properties = engine::NestProperties({{std::to_string(i), std::string(1000, 'x')}});
    Say(2, Op::Player, std::string("Eve"), properties), Say(1, Op::Room, properties, true, true);
  }
  Come(3), Enter(3, Enter::Join, "r");
  const std::string heard = Story();
  EXPECT_LT(heard.size(), 40'000);
  EXPECT_THAT(heard, HasSubstr("3< Player #2 user-2 Eve (0 x")) << "as she is now";
}

TEST_F(RoomServerTest, WhoLeadsMayCatchUpAfterSecondsOfSilence) {
  constexpr int Seconds = 4, PacketsPerSecond = 50;
  Come(1), Come(2);
  Enter(1, Enter::Create, "r"), Enter(2, Enter::Join, "r");
  Story();
  for (int i = 0; i < Seconds * PacketsPerSecond; ++i) {
    Say(1, Op::Call, 7, static_cast<std::uint8_t>(To::Others), Actor{}, std::string("Hit"), Bytes(500));
  }
  EXPECT_EQ(std::ranges::count(Story(), '\n'), Seconds * PacketsPerSecond) << "each is passed on";
}

// A player who asks for more than anybody needs is thrown out; the room stays.
TEST_F(RoomServerTest, NobodyTakesMoreThanThereIs) {
  const auto eachSecond = [&](int times, const std::function<void(int)>& act) {
    for (int i = 1; i <= times; ++i) server.Step(now += 0.01, 0), act(i);
  };
  const std::pair<const char*, std::function<void()>> floods[] = {
      {"kept calls", [&] { eachSecond(1001, [&](int i) { Call(2, i, To::AllKept, "X"); }); }},
      {"packets",
       [&] {
         for (int i = 0; i < 501; ++i) Say(2, Op::Clock, 0.0);
       }},
      {"silence", [&] { server.Opened(3), server.Step(now += 6, 0); }},
  };
  for (const auto& [name, flood] : floods) {
    Come(1), Come(2);
    Enter(1, Enter::JoinOrCreate, "r"), Enter(2, Enter::Join, "r");
    Story();
    flood();
    EXPECT_NE(Story().find(std::string(name) == "silence" ? "3 dropped" : "2 dropped"), std::string::npos) << name;
    server.Closed(1), server.Closed(2);
  }
}

}  // namespace

}  // namespace backend
