#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Ordered: all packets arrive, in order. Newest: packets may get lost or overtake each other.
enum class Channel : std::uint8_t { Ordered, Newest };

struct Packet {
  Channel channel = Channel::Ordered;
  std::string bytes;
};

// Carries packets to a server and back. Packets that still wait when a link is destroyed are sent, if that takes no
// longer than 0.2 s.
class Link {
 public:
  // Ended: the other side left or fell silent. Broken: the link couldn't be opened, or the other side sent nonsense.
  enum class State { Opening, Open, Ended, Broken };

  // `address` is server://NAME/... (see Servers), ws://, wss:// or enet://HOST:PORT. There always is a link: if it
  // can't be opened, it is Broken.
  static std::unique_ptr<Link> Open(const std::string& address);

  virtual ~Link() = default;
  virtual State Now() const = 0;
  virtual void Send(Packet packet) = 0;         // kept until the link is open
  virtual void Flush() {}                       // sends at once what waits
  virtual std::optional<Packet> Receive() = 0;  // after the link's end still gives what came before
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
  virtual Answer Get(std::string_view /*target*/) { return {}; }  // answers an HTTP request
  virtual void Step(double now, double utc) = 0;                  // seconds since some start, and since 1970

  std::function<void(int peer, Packet packet)> send;
  std::function<void(int peer)> drop;              // afterwards nothing is heard of that peer, not even Closed
  std::function<std::string(int peer)> addressOf;  // the peer's IP address; "" or not set: this machine
};

// Limits what a peer may do or send in a second.
struct Budget {
  double second = 0;
  std::size_t spent = 0;
  bool Take(double now, std::size_t amount, std::size_t most) {
    if (now - second >= 1) *this = {.second = now};
    return (spent += amount) <= most;
  }
};

// How packets travel between this process and the servers in it. `delay`: seconds for each direction. `jitter`: seconds
// by which a packet may be faster or slower. `loss`: the share of packets that gets lost. A lost packet that is ordered
// is sent again, and takes two more delays.
struct Weather {
  double delay = 0, jitter = 0;
  float loss = 0;
};

// Who answers at "server://NAME/...". Setting a name anew ends the links to the server that had it, if that runs in
// this process.
struct Servers {
  static void Set(std::string name, std::shared_ptr<Server> here);  // runs in this process, on the game's clock
  static void Set(std::string name, std::string address);           // "http://10.0.0.5:8080", "enet://10.0.0.5:7777"
  static Weather& Between();                                        // for servers in this process; set it at any time
};

}  // namespace engine
