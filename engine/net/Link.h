#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class Channel : std::uint8_t { Ordered, Newest };  // everything, in order; or perhaps not at all
struct Packet {
  Channel channel = Channel::Ordered;
  std::string bytes;
};
class Link {
 public:
  enum class State {
    Opening,
    Open,
    Ended,
    Broken
  };  // Ended: the other side left or fell silent. Broken: never came about, or nonsense came
  static std::unique_ptr<Link> Open(const std::string& address);  // server:// ws:// wss:// enet://
  virtual ~Link() = default;                                      // what waits is still sent, for at most 0.2 s
  virtual State Now() const = 0;
  virtual void Send(Packet) = 0;
  virtual void Flush() {}                       // before it is open: kept until then
  virtual std::optional<Packet> Receive() = 0;  // also what came before the end
};
struct Answer {
  int status = 404;
  std::string type = "text/plain", body;
};
class Server {  // the other end of many links
 public:
  virtual ~Server() = default;
  virtual void Opened(int peer) = 0;
  virtual void Received(int peer, const Packet&) = 0;
  virtual void Closed(int peer) = 0;
  virtual Answer Get(std::string_view /*target*/) { return {}; }  // HTTP
  virtual void Step(double now, double utc) = 0;  // in this process at each (c), with Clock::RealNow() and Utc()
  std::function<void(int peer, Packet)> send;
  std::function<void(int peer)> drop;  // after drop nothing more comes from that peer
};
struct Weather {
  double delay = 0, jitter = 0;
  float loss = 0;
};                // seconds, one way; what is lost and ordered comes 2 delays later
struct Servers {  // who answers at "server://NAME/..."
  static void Set(std::string name, std::shared_ptr<Server> here);  // stepped and served in this process
  static void Set(std::string name, std::string address);           // "http://10.0.0.5:8080", "enet://10.0.0.5:7777"
  static Weather& Between();  // for servers in this process; may change at any time
};

}  // namespace engine
