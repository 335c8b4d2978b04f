#pragma once
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <map>
#include <random>
#include <thread>
#include <utility>
#include <vector>

namespace backend {

// Lies between one UDP client and a server on this machine: it delays, mixes up and loses datagrams.
class BadWay {
 public:
  explicit BadWay(int serverPort) : m_server(Address(serverPort)), m_thread([this] { Run(); }) {
    while (port == 0) std::this_thread::yield();
  }
  ~BadWay() { m_isEnding = true, m_thread.join(); }

  std::atomic<int> port = 0;
  std::atomic<int> delayMs = 60, jitterMs = 20;
  std::atomic<float> loss = 0.05f;

 private:
  using SteadyClock = std::chrono::steady_clock;
  struct Datagram {
    int from;  // socket
    std::vector<char> bytes;
  };

  static sockaddr_in Address(int port) {
    return {.sin_family = AF_INET,
            .sin_port = htons(static_cast<std::uint16_t>(port)),
            .sin_addr = {htonl(INADDR_LOOPBACK)}};
  }

  void Run() {
    sockaddr_in own = Address(0), client{};
    socklen_t size = sizeof own;
    pollfd sides[] = {{socket(AF_INET, SOCK_DGRAM, 0), POLLIN, 0}, {socket(AF_INET, SOCK_DGRAM, 0), POLLIN, 0}};
    if (bind(sides[0].fd, reinterpret_cast<sockaddr*>(&own), size) != 0) std::abort();
    getsockname(sides[0].fd, reinterpret_cast<sockaddr*>(&own), &size);
    port = ntohs(own.sin_port);
    std::minstd_rand chance;
    std::multimap<SteadyClock::time_point, Datagram> underWay;
    while (!m_isEnding) {
      poll(sides, 2, 1);
      for (const pollfd& side : sides) {
        if (!(side.revents & POLLIN)) continue;
        std::vector<char> bytes(65536);
        sockaddr_in sender{};
        const ssize_t got =
            recvfrom(side.fd, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&sender), &size);
        if (side.fd == sides[0].fd && std::exchange(client, sender).sin_port != sender.sin_port) {
          // A new connection comes from another port, or it would get what the server still sends to the last one.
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
        const bool isUp = next.from == sides[0].fd;
        sendto(sides[isUp ? 1 : 0].fd, next.bytes.data(), next.bytes.size(), 0,
               reinterpret_cast<const sockaddr*>(isUp ? &m_server : &client), sizeof client);
        underWay.erase(underWay.begin());
      }
    }
    close(sides[0].fd), close(sides[1].fd);
  }

  const sockaddr_in m_server;
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};

}  // namespace backend
