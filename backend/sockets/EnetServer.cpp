#include "backend/sockets/EnetServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <chrono>
#include <deque>
#include <map>
#include <stdexcept>
#include <vector>

#include "engine/net/links/Enet.h"

namespace backend {

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr std::size_t MostPeers = 2000, MostFromOneAddress = 64;
constexpr std::size_t MostUnread = 4 << 20;  // bytes that a peer may leave unread; a newcomer is told less than that
// How long a state may wait, so that those of several players travel in one datagram. A datagram for each would cost
// twice as much.
constexpr auto LongestWait = std::chrono::milliseconds(40);

ENetHost* Listen(const std::string& address, std::uint16_t port) {
  engine::StartEnet();
  ENetAddress at{.host = ENET_HOST_ANY, .port = port};
  const bool isKnown = enet_address_set_host(&at, address.c_str()) == 0;
  ENetHost* host = isKnown ? engine::CreateEnetHost(&at, MostPeers) : nullptr;
  if (!host) throw std::runtime_error("Can't listen at " + address + ":" + std::to_string(port));
  host->duplicatePeers = MostFromOneAddress;
  // Room for the datagrams that come while this program waits for a core. The system may allow less: see `sysctl
  // net.core.rmem_max`.
  enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, 4 << 20);
  return host;
}

}  // namespace

class EnetServer::Host {
 public:
  Host(boost::asio::io_context& io, engine::Server& server, const std::string& address, std::uint16_t port)
      : m_server(server), m_host(Listen(address, port)), m_socket(io, m_host->socket) {
    server.send = [this](int id, engine::Packet packet) {
      const auto peer = m_peers.find(id);
      if (peer == m_peers.end()) return;
      const bool canWait = packet.channel == engine::Channel::Newest;
      peer->second.waiting.push_back(std::move(packet));
      if (!canWait) SendWaiting(peer);
    };
    server.drop = [this](int id) {
      if (const auto peer = m_peers.extract(id); !peer.empty()) enet_peer_disconnect_later(peer.mapped().enet, 0);
    };
    m_host->intercept = TakeWhatCame;
    Wait();
  }
  ~Host() {
    m_socket.release();  // ENet closes it
    for (const auto& [id, peer] : m_peers) enet_peer_disconnect_now(peer.enet, 0);
    enet_host_destroy(m_host);
    m_server.send = nullptr;
    m_server.drop = nullptr;
  }

  void Step() {
    if (SteadyClock::now() - m_sentAt >= LongestWait) SendAllWaiting();
    for (const auto& [id, peer] : m_peers) engine::KeepTrying(peer.enet);
    Serve();
  }

  void Serve() {
    serving = this;
    ENetEvent event;
    for (engine::KeepTime(); enet_host_service(m_host, &event, 0) > 0; engine::KeepTime()) Take(event);
    for (; !m_lost.empty(); m_lost.pop_front()) m_server.Closed(m_lost.front());
    engine::KeepTime();  // somebody may have set the clock while this was at work
    enet_host_flush(m_host);
  }

 private:
  struct Peer {
    ENetPeer* enet;
    std::vector<engine::Packet> waiting = {};
  };
  using Peers = std::map<int, Peer>;

  // ENet calls this before it reads the next datagram. If that is a peer's goodbye, ENet drops all packets of this peer
  // that nobody has taken yet. So this takes them first.
  static int TakeWhatCame(ENetHost* host, ENetEvent*) {
    ENetEvent event;
    while (enet_host_check_events(host, &event) > 0) serving->Take(event);
    return 0;
  }

  void Wait() {
    m_socket.async_wait(boost::asio::posix::stream_descriptor::wait_read, [this](boost::system::error_code error) {
      if (error) return;
      Serve();
      Wait();
    });
  }

  void SendAllWaiting() {
    m_sentAt = SteadyClock::now();
    for (auto next = m_peers.begin(); next != m_peers.end();) SendWaiting(next++);
  }

  // Sends only what waits for this player: sending everything would cost each of the others a datagram.
  void SendWaiting(Peers::iterator peer) {
    auto& [enet, waiting] = peer->second;
    std::size_t& unread = m_unread[enet->incomingPeerID];
    for (const engine::Packet& packet : waiting) engine::SendOverEnet(enet, packet, &unread);
    waiting.clear();
    if (unread <= MostUnread) return;
    enet_peer_disconnect_now(enet, 0);
    m_lost.push_back(peer->first);
    m_peers.erase(peer);
  }

  void Take(ENetEvent& event) {
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      enet_peer_timeout(event.peer, 0, engine::EnetSilenceMs, engine::EnetSilenceMs);
      engine::KeepFullRate(event.peer);
      const int id = ++m_lastPeer;
      event.peer->data = reinterpret_cast<void*>(static_cast<std::intptr_t>(id));
      m_peers[id] = {event.peer};
      return m_server.Opened(id);
    }
    const int id = static_cast<int>(reinterpret_cast<std::intptr_t>(event.peer->data));
    if (event.type == ENET_EVENT_TYPE_RECEIVE) {
      const engine::Packet packet = engine::TakeFromEnet(event);
      if (m_peers.contains(id)) m_server.Received(id, packet);
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT && m_peers.erase(id)) {
      m_server.Closed(id);
    }
  }

  engine::Server& m_server;
  ENetHost* const m_host;
  boost::asio::posix::stream_descriptor m_socket;
  Peers m_peers;
  std::vector<std::size_t> m_unread = std::vector<std::size_t>(MostPeers);  // unread bytes, by number of ENet's peer
  std::deque<int> m_lost;  // peers that were dropped because they read too slowly; m_server doesn't know yet
  SteadyClock::time_point m_sentAt;
  int m_lastPeer = 0;
  static inline thread_local Host* serving = nullptr;  // the last one that called Serve; TakeWhatCame needs it
};

EnetServer::EnetServer(boost::asio::io_context& io, engine::Server& server, const std::string& address,
                       std::uint16_t port)
    : m_host(std::make_unique<Host>(io, server, address, port)) {}
EnetServer::~EnetServer() = default;
void EnetServer::Step() { m_host->Step(); }

}  // namespace backend
