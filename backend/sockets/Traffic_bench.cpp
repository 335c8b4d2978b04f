#include <benchmark/benchmark.h>

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <chrono>
#include <cmath>
#include <thread>

#include "backend/rooms/RoomServer.h"
#include "backend/sockets/EnetServer.h"
#include "engine/net/StateStream.h"
#include "engine/net/Wire.h"
#include "engine/net/links/Enet.h"

namespace backend {

namespace {

using namespace engine;
using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

constexpr int Players = 8;
constexpr std::uint16_t Port = 7790;
constexpr int FrameBytes = 28;  // of IP and UDP around each datagram

// A room server over ENet, in a thread of its own.
class Service {
 public:
  Service() : m_thread([this] { Run(); }) {}
  ~Service() {
    m_isEnding = true;
    m_thread.join();
  }

 private:
  void Run() {
    boost::asio::io_context io;
    RoomServer rooms;
    EnetServer enet(io, rooms, "127.0.0.1", Port);
    for (const auto start = SteadyClock::now(); !m_isEnding; io.run_one_for(20ms)) {
      rooms.Step(std::chrono::duration<double>(SteadyClock::now() - start).count(), 0);
      enet.Step();
    }
  }
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};

// A client that sends what a player of the game sends, and counts what comes.
class Player {
 public:
  explicit Player(int number) : m_id((number + 1) * IdsPerActor + 1), m_host(CreateEnetHost(nullptr, 1)) {
    ENetAddress address{.host = 0, .port = Port};
    enet_address_set_host(&address, "127.0.0.1");
    m_server = enet_host_connect(m_host, &address, EnetChannels, 0);
    ENetEvent event;
    if (enet_host_service(m_host, &event, 2000) <= 0) std::abort();
    KeepFullRate(m_server);
    Say(MakePacket(Op::Hello, std::string("1")));
    Say(MakePacket(Op::Enter, static_cast<std::uint8_t>(Enter::JoinOrCreate), std::string("r"), std::uint8_t{8}, true,
                   true, Bytes{}, std::string("Ann"), Bytes{}));
    Say(MakePacket(Op::Spawn, std::vector<std::int32_t>{m_id}, false, std::string("Player"), Vec3(0), Quat(1, 0, 0, 0),
                   Bytes{}));
  }
  ~Player() { enet_peer_disconnect_now(m_server, 0), enet_host_destroy(m_host); }

  // Pose and health, ten times a second.
  void SendState(bool isMoving) {
    if (isMoving) m_way += 0.5f;
    ByteWriter pose, health;
    pose.Put(true), pose.Put(Vec3(m_way, 0.9f, 20 * std::sin(m_way))), pose.Put(m_way), pose.Put(std::int16_t{0}),
        pose.Put(std::int16_t{5000});
    pose.Put(std::int16_t{0}), pose.Put(true);
    health.Put(std::int16_t{1000}), health.Put(false), health.Put(std::uint8_t{100}), health.Put(std::uint8_t{100});
    const Bytes bytes =
        WriteStates({++m_states, {{m_id, m_writer.News(std::array{pose.Written(), health.Written()})}}});
    Say(static_cast<char>(Op::State) + std::string(bytes.begin(), bytes.end()), Channel::Newest);
  }
  void SendHit() {
    Say(MakePacket(Op::Call, m_id, static_cast<std::uint8_t>(To::All), Actor{}, std::string("AddDamageRPC"),
                   Nest({std::int16_t{62}, 1.f, 2.f, 3.f, std::uint8_t{0}, false, std::uint8_t{0}, Actor{2}, ""})));
  }
  void Listen() {
    ENetEvent event;
    while (enet_host_service(m_host, &event, 0) > 0) {
      if (event.type == ENET_EVENT_TYPE_RECEIVE) content += TakeFromEnet(event).bytes.size();
    }
  }
  std::size_t Received() const { return m_host->totalReceivedData + FrameBytes * m_host->totalReceivedPackets; }

  std::size_t content = 0;

 private:
  void Say(const std::string& bytes, Channel channel = Channel::Ordered) { SendOverEnet(m_server, {channel, bytes}); }

  const std::int32_t m_id;
  ENetHost* m_host;
  ENetPeer* m_server;
  float m_way = 0;
  std::uint32_t m_states = 0;
  StateWriter m_writer;
};

// What one of eight players receives, in KB a second: content, and with all that ENet, UDP and IP put around it.
void KilobytesPerSecond(benchmark::State& state) {
  const bool isFighting = state.range(0) == 1;
  constexpr int ticks = 500;  // of 10 ms
  StartEnet();
  const Service service;
  std::this_thread::sleep_for(100ms);
  std::vector<std::unique_ptr<Player>> players;
  for (int i = 0; i < Players; ++i) players.push_back(std::make_unique<Player>(i));
  for (auto step : state) {
    std::size_t content = 0, all = 0;
    for (int tick = -100; tick < ticks; ++tick) {
      if (tick == 0) {
        content = players[0]->content;
        all = players[0]->Received();
      }
      for (int i = 0; i < Players; ++i) {
        if ((tick + 100 + i) % 10 == 0) players[i]->SendState(isFighting);
        if (isFighting && (tick + 100 + i * 7) % 50 == 0) players[i]->SendHit();
        players[i]->Listen();
      }
      std::this_thread::sleep_for(10ms);
    }
    const double seconds = ticks / 100.0;
    state.counters["content"] = static_cast<double>(players[0]->content - content) / 1000 / seconds;
    state.counters["all"] = static_cast<double>(players[0]->Received() - all) / 1000 / seconds;
  }
}
BENCHMARK(KilobytesPerSecond)->ArgName("fighting")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace

}  // namespace backend
