#include "engine/net/SocketIo.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace engine {
namespace {

// A server that lets everybody in, and says nothing by itself.
struct Silent : Server {
  void Opened(int peer) override {
    last = peer;
    Say(R"(0{"pingInterval": 25000, "maxPayload": 1})");
  }
  void Received(int, const Packet& packet) override {
    heard += packet.bytes + " ";
    if (packet.bytes == "40") Say("40{}");
  }
  void Closed(int) override {}
  void Step(double, double) override {}
  void Say(std::string frame) { send(last, {Channel::Ordered, std::move(frame)}); }
  int last = 0;
  std::string heard;
};

TEST(SocketIo, ComesBackAndMissesNothingAfterAPause) {
  TestScene scene;
  const auto server = std::make_shared<Silent>();
  Servers::Set("meta", server);
  SocketIo client;
  std::string story;
  client.Opened += [&] { story += "open "; };
  client.Lost += [&](bool) { story += "lost "; };
  client.Received += [&](const std::string& name, const std::string&) { story += name + " "; };
  const auto storyOf = [&](double seconds) {
    for (int i = 0; i < 20; ++i) scene.Run(seconds / 20), client.Dispatch();
    return std::exchange(story, "");
  };
  client.Open("server://meta/");
  EXPECT_EQ(storyOf(1), "open ");
  std::string all;
  for (int i = 0; i < 60; ++i) {
    server->Say("42[\"" + std::to_string(i) + "\"]");
    all += std::to_string(i) + " ";
  }
  EXPECT_EQ(storyOf(1), all);
  EXPECT_EQ(storyOf(100), "lost ") << "nobody is there any more";
  scene.Run(200);
  client.Open("server://meta/");
  client.Dispatch();
  EXPECT_EQ(storyOf(1), "open ");
  server->heard.clear();
  Servers::Between().delay = 0.05;
  client.Emit("bye", "{}");
  client.Close();
  scene.Run(1);
  EXPECT_EQ(server->heard, "42[\"bye\",{}] 41 1 ") << "what was said last";
}

// Each case has what a server says, what it then hears from the client, and what the game is told.
TEST(SocketIo, TalksWithOldAndNewServers) {
  TestScene scene;
  const auto server = std::make_shared<Silent>();
  Servers::Set("meta", server);
  SocketIo client;
  std::string story;
  client.Received += [&](const std::string& name, const std::string& object) { story += name + object + " "; };
  client.Lost += [&](bool isError) { story += isError ? "refused " : "lost "; };
  const struct {
    const char *said, *heard, *story;
  } cases[] = {
      {"2probe", "3probe ", ""},
      {R"(427["hit",{"a":1}])", "", R"(hit{"a":1} )"},
      {R"(42["hit"])", "", "hit{} "},
      {"41", "", "disconnect{} "},
      {"1", "", "close{} "},
      {R"(44{"message":"full"})", "", "refused "},
      {R"(0{"pingInterval": 5000})", "2 2 ", ""},  // an old server, which waits for pings
  };
  for (const auto& [said, heard, told] : cases) {
    client.Open("server://meta/");
    for (int i = 0; i < 3; ++i) scene.Frames(), client.Dispatch();
    story.clear(), server->heard.clear();
    server->Say(said);
    for (int i = 0; i < 12; ++i) scene.Run(1), client.Dispatch();
    EXPECT_EQ(server->heard, heard) << said;
    EXPECT_EQ(story, told) << said;
  }
}

}  // namespace
}  // namespace engine
