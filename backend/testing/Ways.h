#pragma once
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <deque>
#include <list>
#include <map>
#include <random>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// Connections between programs on this machine, good and bad ones.
namespace backend {

inline sockaddr_in Address(int port) {
  return {
      .sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
}

// Gives a socket a port of its own.
inline int Bind(int socket) {
  sockaddr_in own = Address(0);
  socklen_t size = sizeof own;
  if (bind(socket, reinterpret_cast<sockaddr*>(&own), size) != 0) std::abort();
  getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size);
  return ntohs(own.sin_port);
}

// A port at which nobody listens, for SOCK_STREAM or SOCK_DGRAM.
inline int FreePort(int kind) {
  const int socket = ::socket(AF_INET, kind, 0), port = Bind(socket);
  close(socket);
  return port;
}

// Lies between one UDP client and a server: it delays, mixes up and loses datagrams.
class BadWay {
 public:
  explicit BadWay(int serverPort) : m_server(Address(serverPort)) {
    port = Bind(m_socket);
    m_thread = std::thread([this] { Run(); });
  }
  ~BadWay() {
    m_isEnding = true;
    m_thread.join();
  }

  int port = 0;
  std::atomic<int> delayMs = 60, jitterMs = 20;
  std::atomic<float> loss = 0.05f;

 private:
  using SteadyClock = std::chrono::steady_clock;
  struct Datagram {
    int from;  // socket
    std::vector<char> bytes;
  };

  void Run() {
    sockaddr_in client{};
    pollfd sides[] = {{m_socket, POLLIN, 0}, {socket(AF_INET, SOCK_DGRAM, 0), POLLIN, 0}};
    std::minstd_rand chance;
    std::multimap<SteadyClock::time_point, Datagram> underWay;
    while (!m_isEnding) {
      poll(sides, 2, 1);
      for (const pollfd& side : sides) {
        if (!(side.revents & POLLIN)) continue;
        std::vector<char> bytes(65536);
        sockaddr_in sender{};
        socklen_t size = sizeof sender;
        const ssize_t got =
            recvfrom(side.fd, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&sender), &size);
        if (side.fd == m_socket && std::exchange(client, sender).sin_port != sender.sin_port) {
          // A new connection comes from another port. It needs a new socket, or it would get what the server still
          // sends to the previous one.
          close(sides[1].fd);
          sides[1] = {socket(AF_INET, SOCK_DGRAM, 0), POLLIN, 0};
          underWay.clear();
        }
        if (got <= 0 || std::uniform_real_distribution<float>()(chance) < loss) continue;
        bytes.resize(static_cast<std::size_t>(got));
        const int wait = delayMs + std::uniform_int_distribution<int>(-jitterMs, jitterMs)(chance);
        underWay.emplace(SteadyClock::now() + std::chrono::milliseconds(wait), Datagram{side.fd, std::move(bytes)});
      }
      while (!underWay.empty() && underWay.begin()->first <= SteadyClock::now()) {
        const Datagram& next = underWay.begin()->second;
        const bool isUp = next.from == m_socket;
        sendto(sides[isUp ? 1 : 0].fd, next.bytes.data(), next.bytes.size(), 0,
               reinterpret_cast<const sockaddr*>(isUp ? &m_server : &client), sizeof client);
        underWay.erase(underWay.begin());
      }
    }
    close(sides[0].fd);
    close(sides[1].fd);
  }

  const sockaddr_in m_server;
  const int m_socket = socket(AF_INET, SOCK_DGRAM, 0);
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};

// Lies between TCP clients and a server, and delays what they say to each other.
class LongWay {
 public:
  LongWay(int serverPort, int delayMs) : m_server(Address(serverPort)), m_delay(delayMs) {
    port = Bind(m_listener);
    listen(m_listener, 16);
    m_thread = std::thread([this] { Run(); });
  }
  ~LongWay() {
    m_isEnding = true;
    m_thread.join();
    close(m_listener);
  }

  int port = 0;

 private:
  using SteadyClock = std::chrono::steady_clock;
  struct Direction {
    int from, to;
    std::deque<std::pair<SteadyClock::time_point, std::string>> underWay = {};  // an empty text ends the connection
    bool hasEnded = false;
  };

  void Run() {
    while (!m_isEnding) {
      std::vector<pollfd> sources{{m_listener, POLLIN, 0}};
      for (const Direction& way : m_ways) sources.push_back({way.hasEnded ? -1 : way.from, POLLIN, 0});
      poll(sources.data(), sources.size(), 2);
      std::size_t next = 1;
      for (Direction& way : m_ways) {
        if (sources[next++].revents) Take(way);
        Deliver(way);
      }
      if (sources[0].revents) Accept();
    }
    for (const Direction& way : m_ways) close(way.from);
  }

  void Accept() {
    const int client = accept(m_listener, nullptr, nullptr), server = socket(AF_INET, SOCK_STREAM, 0), on = 1;
    for (const int side : {client, server}) setsockopt(side, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    connect(server, reinterpret_cast<const sockaddr*>(&m_server), sizeof m_server);
    m_ways.push_back({client, server}), m_ways.push_back({server, client});
  }
  void Take(Direction& way) const {
    std::string bytes(65536, 0);
    const ssize_t got = recv(way.from, bytes.data(), bytes.size(), 0);
    bytes.resize(got > 0 ? static_cast<std::size_t>(got) : 0);
    way.hasEnded = bytes.empty();
    way.underWay.emplace_back(SteadyClock::now() + m_delay, std::move(bytes));
  }
  static void Deliver(Direction& way) {
    for (; !way.underWay.empty() && way.underWay.front().first <= SteadyClock::now(); way.underWay.pop_front()) {
      const std::string& bytes = way.underWay.front().second;
      if (bytes.empty()) shutdown(way.to, SHUT_WR);
      for (std::size_t done = 0; done < bytes.size();) {
        const ssize_t sent = send(way.to, bytes.data() + done, bytes.size() - done, MSG_NOSIGNAL);
        if (sent <= 0) break;
        done += static_cast<std::size_t>(sent);
      }
    }
  }

  const sockaddr_in m_server;
  const std::chrono::milliseconds m_delay;
  const int m_listener = socket(AF_INET, SOCK_STREAM, 0);
  std::list<Direction> m_ways;  // two for each connection, kept until the end
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};

}  // namespace backend
