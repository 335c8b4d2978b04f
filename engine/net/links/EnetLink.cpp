#include <enet/time.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <chrono>
#include <utility>

#include "engine/core/PlainText.h"
#include "engine/net/links/Enet.h"
#include "engine/net/links/Links.h"
#include "engine/net/links/ThreadedLink.h"

namespace engine {

namespace {

class EnetLink final : public ThreadedLink {
 public:
  explicit EnetLink(Url url) : m_url(std::move(url)), m_thread([this] { Run(); }) {}
  ~EnetLink() override {
    m_isGivenUp = true;
    Flush();
    m_thread.join();
    close(m_wake);
  }

  void Send(Packet packet) override {
    const std::lock_guard lock(m_mutex);
    m_waiting.push_back(std::move(packet));
  }
  void Flush() override { eventfd_write(m_wake, 1); }

 private:
  static constexpr int LongestNapMs = 20;

  void Run() {
    const std::unique_ptr<ENetHost, decltype(&enet_host_destroy)> host(CreateEnetHost(nullptr, 1), enet_host_destroy);
    ENetPeer* server = host ? Connect(*host) : nullptr;
    if (!server) return Become(State::Broken);
    while (!m_isGivenUp && Serve(*host, *server)) Nap(*host);
    if (m_isGivenUp && server->state == ENET_PEER_STATE_CONNECTED) SayGoodbye(*host, *server);
  }

  ENetPeer* Connect(ENetHost& host) {
    const auto address = LookUp([url = m_url] {
      ENetAddress found{.port = ReadNumber<std::uint16_t>(url.port).value_or(0)};
      if (enet_address_set_host(&found, url.host.c_str()) != 0) return ENetAddress{};
      // A machine's own name mostly leads to 127.0.1.1, from where no answer would come.
      if (ENET_NET_TO_HOST_32(found.host) >> 24 == 127) found.host = ENET_HOST_TO_NET_32(INADDR_LOOPBACK);
      return found;
    });
    if (!address || address->port == 0) return nullptr;
    ENetPeer* server = enet_host_connect(&host, &*address, EnetChannels, 0);
    if (server) enet_peer_timeout(server, 0, EnetSilenceMs, EnetSilenceMs);
    return server;
  }

  // False: the connection is over.
  bool Serve(ENetHost& host, ENetPeer& server) {
    KeepTime();
    if (m_isConnected && WakeUp()) {
      Become(State::Ended);
      return false;
    }
    if (m_isConnected) SendWaiting(server);
    KeepTrying(&server);
    ENetEvent event;
    while (enet_host_service(&host, &event, 0) > 0) {
      if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
        Become(m_isConnected ? State::Ended : State::Broken);
        return false;
      }
      if (event.type == ENET_EVENT_TYPE_RECEIVE) Deliver(TakeFromEnet(event));
      if (event.type == ENET_EVENT_TYPE_CONNECT) {
        KeepFullRate(&server);
        m_isConnected = true;
        Become(State::Open);
        SendWaiting(server);
      }
    }
    return true;
  }

  // Called all the time. True: this program stood still for longer than the server's patience, as on a phone in a
  // pocket.
  bool WakeUp() {
    constexpr enet_uint32 PingMs = ENET_PEER_PING_INTERVAL;  // the server counts our silence only from its next ping on
    const enet_uint32 now = enet_time_get(), last = std::exchange(m_lastAwake, now);
    return last && ENET_TIME_DIFFERENCE(now, last) > EnetSilenceMs + 2 * PingMs;
  }

  void SendWaiting(ENetPeer& server) {
    std::vector<Packet> waiting;
    {
      const std::lock_guard lock(m_mutex);
      waiting.swap(m_waiting);
    }
    for (const Packet& packet : waiting) SendOverEnet(&server, packet);
  }

  void Nap(ENetHost& host) {
    pollfd sources[] = {{host.socket, POLLIN, 0}, {m_wake, POLLIN, 0}};
    poll(sources, std::size(sources), LongestNapMs);
    eventfd_t wakes = 0;
    if (sources[1].revents) eventfd_read(m_wake, &wakes);
  }

  void SayGoodbye(ENetHost& host, ENetPeer& server) {
    SendWaiting(server);
    enet_peer_disconnect_later(&server, 0);
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(FarewellMs);
    while (std::chrono::steady_clock::now() < end && Serve(host, server)) Nap(host);
    enet_peer_disconnect_now(&server, 0);
  }

  const Url m_url;
  const int m_wake = eventfd(0, EFD_NONBLOCK);
  // Only m_thread uses these two.
  bool m_isConnected = false;
  enet_uint32 m_lastAwake = 0;

  std::mutex m_mutex;
  std::vector<Packet> m_waiting;
  std::thread m_thread;  // comes last, since it uses all members above
};

}  // namespace

std::unique_ptr<Link> OpenEnet(const Url& url) {
  StartEnet();
  return std::make_unique<EnetLink>(url);
}

}  // namespace engine
