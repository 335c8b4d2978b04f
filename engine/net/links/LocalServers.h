#pragma once
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Random.h"
#include "engine/net/Link.h"

namespace engine {

// The packets that are under way in one direction between a link and a server in this process.
class Way {
 public:
  void Send(Packet packet, double now);
  std::optional<Packet> Next(double now);  // a packet that has arrived by `now`
  bool IsEmpty() const { return m_flights.empty(); }

 private:
  struct Flight {
    Packet packet;
    double arrives;
  };
  std::deque<Flight> m_flights;
};

// One link with a server in this process; both ends hold it.
struct Line {
  Way toServer, toClient;
  bool isOpen = false;
  bool hasServerLeft = false;
  std::optional<double> clientLeftAt = {};
};

// A server that runs in this process, and the lines to its peers.
class ServerHere {
 public:
  explicit ServerHere(std::shared_ptr<Server> server);
  ~ServerHere();

  std::shared_ptr<Line> Connect();
  void Step(double now, double utc);
  Answer Get(std::string_view target) { return m_server->Get(target); }

 private:
  void Serve(int peer, double now);

  std::shared_ptr<Server> m_server;
  std::map<int, std::shared_ptr<Line>> m_lines;  // by peer
  int m_lastPeer = 0;
};

// The servers at server://NAME/..., in this process and elsewhere.
class LocalServers {
 public:
  void Set(std::string name, std::shared_ptr<ServerHere> here) { m_places[std::move(name)] = std::move(here); }
  void Set(std::string name, std::string address) { m_places[std::move(name)] = std::move(address); }
  void Step(double now, double utc);

  struct Place {
    std::shared_ptr<ServerHere> here;  // the server, if it runs in this process
    std::string address;               // for `here` only the target, like "/news"; else the whole address
  };
  // Where "server://NAME/target" leads; none: no server has that name. Any other address leads to itself.
  std::optional<Place> Find(const std::string& address) const;

  Weather weather;
  Random chance{1};

 private:
  std::map<std::string, std::variant<std::shared_ptr<ServerHere>, std::string>, std::less<>> m_places;
};

}  // namespace engine
