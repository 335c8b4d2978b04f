#include "backend/sockets/EnetServer.h"

#include <gtest/gtest.h>

#include <boost/asio/io_context.hpp>
#include <chrono>

#include "backend/testing/Ways.h"
#include "engine/net/links/Enet.h"
#include "engine/testing/TestScene.h"

namespace backend {

namespace {

using engine::Channel;
using engine::Link;
using namespace std::chrono_literals;

// Answers each packet, and sends a state to the peer that didn't send the packet.
struct Echo final : engine::Server {
  void Opened(int) override { ++peers; }
  void Received(int peer, const engine::Packet& packet) override {
    enet_time_set(enet_time_get() + clockLeap);
    send(3 - peer, {Channel::Newest, "state-" + packet.bytes});
    send(peer, {Channel::Ordered, "answer-" + packet.bytes});
  }
  void Closed(int) override { ++gone; }
  void Step(double, double) override {}
  int peers = 0, gone = 0;
  int clockLeap = 0;  // ms by which somebody sets the system's clock while this is at work
};

struct EnetServerTest : testing::Test {
  std::unique_ptr<Link> Come() {
    auto link = Link::Open("enet://127.0.0.1:" + std::to_string(port));
    for (const int before = server.peers; server.peers == before;) io.run_one_for(1s);
    return link;
  }
  static void Say(Link& link, std::string word) {
    link.Send({Channel::Ordered, std::move(word)});
    link.Flush();
  }
  void ExpectHeard(Link& link, const std::string& words) {
    std::string heard;
    for (int tries = 0; tries < 100 && (tries == 0 || heard.size() < words.size()); ++tries) {
      io.run_for(100ms);
      while (const auto packet = link.Receive()) heard += packet->bytes + " ";
    }
    EXPECT_EQ(heard, words);
  }

  const engine::TestScene scene;
  boost::asio::io_context io;
  Echo server;
  const int port = FreePort(SOCK_DGRAM);
  EnetServer enet{io, server, "127.0.0.1", static_cast<std::uint16_t>(port)};
  std::unique_ptr<Link> ann = Come(), bob = Come();
};

TEST_F(EnetServerTest, AStateWaitsUntilItsOwnReceiverIsToldMore) {
  Say(*bob, "1"), Say(*bob, "2");
  ExpectHeard(*bob, "answer-1 answer-2 ");
  ExpectHeard(*ann, "");
  Say(*ann, "3");
  ExpectHeard(*ann, "state-1 state-2 answer-3 ");
  ExpectHeard(*bob, "");
  enet.Step();
  ExpectHeard(*bob, "state-3 ");
  Say(*ann, "4");
  ExpectHeard(*ann, "answer-4 ");
  enet.Step();
  ExpectHeard(*bob, "state-4 ");  // no later: else he would see Ann where she was long ago
}

TEST_F(EnetServerTest, HearsTheLastWordsOfWhoLeavesWhileItIsBusy) {
  ann->Send({Channel::Ordered, "bye"});
  ann.reset();
  io.run_for(100ms);
  enet.Step();
  ExpectHeard(*bob, "state-bye ");
  EXPECT_EQ(server.gone, 1) << "nobody waits until she counts as silent";
}

TEST_F(EnetServerTest, GoesOnWhenSomebodySetsTheSystemsClock) {
  constexpr int Hour = 3'600'000;  // ms
  for (const char* word : {"1", "2", "3"}) {
    enet_time_set(enet_time_get() + Hour);
    Say(*ann, word);
    ExpectHeard(*ann, "answer-" + std::string(word) + " ");
    server.clockLeap = -Hour;
  }
}

}  // namespace

}  // namespace backend
