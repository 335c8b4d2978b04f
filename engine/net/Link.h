#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Ordered packets all arrive, in order. Of Newest ones some may get lost.
enum class Channel : std::uint8_t { Ordered, Newest };

struct Packet {
  Channel channel = Channel::Ordered;
  std::string bytes;
};

// Carries packets to a server. Packets that still wait when a link is destroyed are sent, if that takes no longer than
// 0.2 s.
class Link {
 public:
  // Ended: the other side left or fell silent. Broken: the link never came about, or nonsense came.
  enum class State { Opening, Open, Ended, Broken };

  // `address` is server://NAME/... (see Servers), ws://, wss:// or enet://HOST:PORT. There always is a link: if it
  // can't be opened, it is Broken.
  static std::unique_ptr<Link> Open(const std::string& address);

  virtual ~Link() = default;
  virtual State Now() const = 0;
  virtual void Send(Packet packet) = 0;         // before the link is open: kept until then
  virtual void Flush() {}                       // sends at once what waits
  virtual std::optional<Packet> Receive() = 0;  // also what came before the end
};

struct Answer {
  int status = 404;
  std::string type = "text/plain", body;
};

// The other end of many links. It has no thread, socket or clock of its own: whoever runs it calls it, and sets `send`
// and `drop`. So one server runs in the game's frame, in a test, or as a program.
class Server {
 public:
  virtual ~Server() = default;
  virtual void Opened(int peer) = 0;
  virtual void Received(int peer, const Packet& packet) = 0;
  virtual void Closed(int peer) = 0;
  virtual Answer Get(std::string_view /*target*/) { return {}; }  // an HTTP request
  virtual void Step(double now, double utc) = 0;                  // seconds since some start; seconds since 1970

  std::function<void(int peer, Packet packet)> send;
  std::function<void(int peer)> drop;              // nothing more comes from that peer then, Closed neither
  std::function<std::string(int peer)> addressOf;  // where it is; empty, or not set: on this machine
};

// What a peer may do only so often. Counted anew each second.
struct Budget {
  double second = 0;
  std::size_t spent = 0;
  bool Take(double now, std::size_t amount, std::size_t most) {
    if (now - second >= 1) *this = {.second = now};
    return (spent += amount) <= most;
  }
};

// How packets travel between this process and the servers in it: seconds for each direction, and the share that gets
// lost. A lost packet that is ordered is sent again two delays later.
struct Weather {
  double delay = 0, jitter = 0;
  float loss = 0;
};

// Who answers at "server://NAME/...". Setting a name again ends its links.
struct Servers {
  static void Set(std::string name, std::shared_ptr<Server> here);  // runs in this process, on the game's clock
  static void Set(std::string name, std::string address);           // "http://10.0.0.5:8080", "enet://10.0.0.5:7777"
  static Weather& Between();                                        // may change at any time
};

}  // namespace engine
