#pragma once
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "backend/rooms/RoomServer.h"
#include "engine/net/NetObject.h"
#include "engine/testing/TestPeer.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/events/PhotonEventsManager.h"

namespace game {

// For tests: this client leads a room, and somebody else is there whose packets the test writes.
class TestRoom {
 public:
  static constexpr const char* Name = "r";

  explicit TestRoom(TestScene& scene) : other(Open(scene)), m_scene(scene) { Heard(); }

  // What the other player has heard since the last call, one packet a line.
  std::string Heard() {
    m_scene.Frames(8);
    return other.Heard();
  }
  // Raises an event as the other player.
  template <class Event> void Raise(const NetValues& content) {
    other.Say(Op::Event, 0, static_cast<std::uint8_t>(To::OthersKept), Actor{}, Event::Code, Nest(content));
    m_scene.Frames(3);
  }

  TestPeer other;

 private:
  static TestPeer Open(TestScene& scene) {
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    Room& room = Room::Current();
    room.Connect(TestPeer::version);
    EXPECT_TRUE(scene.RunUntil([&] { return room.Now() == Room::State::Lounge; }));
    room.Create(Name, {});
    EXPECT_TRUE(scene.RunUntil([&] { return room.Now() == Room::State::Inside; }));
    TestPeer other;
    other.Enter(Enter::Join, Name, "Eve");
    return other;
  }

  TestScene& m_scene;
};

}  // namespace game
