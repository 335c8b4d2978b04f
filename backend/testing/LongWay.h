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
#include <string>
#include <thread>
#include <vector>

namespace backend {

// Lies between TCP clients and a server on this machine, which hear each other later.
class LongWay {
 public:
  LongWay(int serverPort, int delayMs) : m_server(Address(serverPort)), m_delay(delayMs) {
    sockaddr_in own = Address(0);
    socklen_t size = sizeof own;
    if (bind(m_listener, reinterpret_cast<sockaddr*>(&own), size) != 0 || listen(m_listener, 16) != 0) std::abort();
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&own), &size);
    port = ntohs(own.sin_port);
    m_thread = std::thread([this] { Run(); });
  }
  ~LongWay() { m_isEnding = true, m_thread.join(), close(m_listener); }

  int port = 0;

 private:
  using SteadyClock = std::chrono::steady_clock;
  struct Direction {
    int from, to;
    std::deque<std::pair<SteadyClock::time_point, std::string>> underWay = {};  // empty: the end
    bool hasEnded = false;
  };

  static sockaddr_in Address(int port) {
    return {.sin_family = AF_INET,
            .sin_port = htons(static_cast<std::uint16_t>(port)),
            .sin_addr = {htonl(INADDR_LOOPBACK)}};
  }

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
  std::list<Direction> m_ways;  // two of each connection, until the end
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};

}  // namespace backend
