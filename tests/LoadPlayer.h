#pragma once
#include <algorithm>
#include <array>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <cmath>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Json.h"
#include "engine/core/Random.h"
#include "engine/net/StateStream.h"
#include "engine/net/Wire.h"
#include "engine/net/links/Enet.h"
#include "game/foundation/Game.h"

namespace game {

inline double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Something that is done every so many seconds. TakeTurn() tells whether it is due.
struct Beat {
  double seconds, next = 0;
  bool TakeTurn(double now) {
    if (now < next) return false;
    while (next <= now) next += seconds;
    return true;
  }
};

// A Socket.IO client that needs neither a thread nor an engine, so that one process has room for hundreds.
class MetaConnection {
 public:
  using Hear = std::function<void(const std::string& name, const Json& content)>;

  MetaConnection(boost::asio::io_context& io, int port, Hear hear) : m_socket(io), m_hear(std::move(hear)) {
    m_socket.next_layer().connect({boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(port)});
    m_socket.next_layer().set_option(boost::asio::ip::tcp::no_delay(true));
    m_socket.handshake("127.0.0.1", "/socket.io/?EIO=4&transport=websocket");
    Write("40");
    Read();
  }
  void Say(std::string_view name, const Json& content = Json::object()) {
    Write("42" + Json::array({name, content}).dump());
  }

 private:
  void Write(const std::string& frame) {
    boost::system::error_code ended;  // the next Read reports it
    m_socket.write(boost::asio::buffer(frame), ended);
  }
  void Read() {
    m_socket.async_read(m_buffer, [this](boost::system::error_code error, auto) {
      if (error) return m_hear("disconnect", {});
      Take(boost::beast::buffers_to_string(m_buffer.data()));
      m_buffer.clear();
      Read();
    });
  }
  void Take(const std::string& frame) {
    if (frame == "2") Write("3");
    if (!frame.starts_with("42")) return;
    const Json event = Json::parse(frame.substr(2));
    m_hear(event.at(0), event.at(1));
  }

  boost::beast::websocket::stream<boost::asio::ip::tcp::socket> m_socket;
  boost::beast::flat_buffer m_buffer;
  const Hear m_hear;
};

// A player without a game: signs in, enters a battle, and says there as much as a client whose player fights.
class LoadPlayer {
 public:
  // Seconds that each server took for its answers to all players.
  struct Answers {
    std::vector<double> meta, rooms;
  };

  LoadPlayer(int number, ENetPeer* rooms, Answers& answers) : m_number(number), m_rooms(rooms), m_answers(answers) {
    m_rooms->data = this;
    Random chance(static_cast<std::uint64_t>(number));
    for (Beat* beat : {&m_states, &m_hits, &m_clocks, &m_deeds, &m_statuses})
      beat->next = Now() + static_cast<double>(chance.Between(0, 1)) * beat->seconds;
  }

  // To be called once the link to the room server is open.
  void SignIn(boost::asio::io_context& io, int metaPort) {
    KeepFullRate(m_rooms);
    Say(MakePacket(Op::Hello, std::string("1")));
    m_meta.emplace(io, metaPort, [this](const std::string& name, const Json& content) { Hear(name, content); });
    m_meta->Say("auth_platform", {{"tp", "DeviceId"}, {"lg", "load-" + std::to_string(m_number)}});
  }

  void Hear(const Packet& packet) {
    const auto op = static_cast<Op>(packet.bytes.at(0));
    if (op != Op::Entered && op != Op::Clock) return;
    const NetValues values = ReadValues(std::string_view(packet.bytes).substr(1)).value();
    if (op == Op::Clock) return m_answers.rooms.push_back(Now() - std::get<double>(values.at(0)));
    Begin(std::get<Actor>(values.at(1)), /*isMaster=*/values.at(1) == values.at(2));
  }

  void Play(double now) {
    if (!IsInBattle()) return;
    if (m_states.TakeTurn(now)) SendState();
    if (m_hits.TakeTurn(now)) SendHit();
    if (m_clocks.TakeTurn(now)) Say(MakePacket(Op::Clock, now), Channel::Newest);
    if (m_deeds.TakeTurn(now)) m_meta->Say("player_event", {{"t", 4}, {"l", 10}});
    if (m_statuses.TakeTurn(now)) {
      m_askedAt = now;
      m_meta->Say("photon_status");
    }
  }

  void DropOut() { m_id = 0; }
  bool IsInBattle() const { return m_id != 0; }
  const std::string& Room() const { return m_room; }

 private:
  void Hear(const std::string& name, const Json& content) {
    if (name == "player_init") m_meta->Say("battle_trystart");
    if (name == "match_create" || name == "match_invite") Enter(content.at("rn"));
    if (name == "disconnect") DropOut();
    if (name == "status_ok") m_answers.meta.push_back(Now() - m_askedAt);
  }

  void Enter(const std::string& room) {
    m_room = room;
    Say(MakePacket(Op::Enter, static_cast<std::uint8_t>(engine::Enter::JoinOrCreate), room, std::uint8_t{8}, true, true,
                   Bytes{}, std::string("Ann"), Bytes{}));
  }

  // Says this player's part of what a battle's eight players leave in the room for those who come later: 54 packets,
  // 25 KB.
  void Begin(Actor me, bool isMaster) {
    constexpr int KeptByMaster = 46;
    m_id = me.number * IdsPerActor + 1;
    Say(MakePacket(Op::Spawn, std::vector{m_id}, static_cast<std::uint8_t>(Owned::ByMe), std::string("Player"), Vec3(0),
                   Quat(1, 0, 0, 0), Bytes(400)));
    for (int i = 0; isMaster && i < KeptByMaster; ++i)
      Say(MakePacket(Op::Event, 0, static_cast<std::uint8_t>(To::OthersKept), Actor{}, std::uint8_t{9}, Bytes(400)));
    m_meta->Say(isMaster ? "battle_ready" : "battle_join", {{"sn", m_room}});
  }

  // Pose and health of somebody who runs.
  void SendState() {
    m_way += 0.5f;
    ByteWriter pose, health;
    pose.Put(true), pose.Put(Vec3(m_way, 0.9f, 20 * std::sin(m_way))), pose.Put(m_way);
    pose.Put(std::int16_t{0}), pose.Put(std::int16_t{5000}), pose.Put(std::int16_t{0}), pose.Put(true);
    health.Put(std::int16_t{1000}, std::int16_t{500}, false, std::uint8_t{100}, std::uint8_t{100});
    const Bytes news = m_writer.News(std::array{pose.Written(), health.Written()});
    const Bytes bytes = WriteStates({++m_sent, {{m_id, news}}});
    Say(static_cast<char>(Op::State) + std::string(bytes.begin(), bytes.end()), Channel::Newest);
  }
  void SendHit() {
    const Bytes hit =
        Nest({std::int16_t{62}, 1.f, 2.f, 3.f, std::uint8_t{0}, false, std::uint8_t{0}, Actor{2}, std::string()});
    Say(MakePacket(Op::Call, m_id, static_cast<std::uint8_t>(To::All), Actor{}, std::string("AddDamageRPC"), hit));
  }

  void Say(std::string bytes, Channel channel = Channel::Ordered) {
    SendOverEnet(m_rooms, {channel, std::move(bytes)});
  }

  const int m_number;
  ENetPeer* const m_rooms;
  Answers& m_answers;
  std::optional<MetaConnection> m_meta;
  std::string m_room;
  std::int32_t m_id = 0;  // id of the player's object; 0: the player is in no battle
  // Each is done as often as real clients do it.
  Beat m_states{0.1}, m_hits{1 / 3.0}, m_clocks{1}, m_deeds{2}, m_statuses{5};
  double m_askedAt = 0;
  float m_way = 0;
  std::uint32_t m_sent = 0;
  StateWriter m_writer;
};

}  // namespace game
