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

// What is under way in one direction between a link and a server in this process.
class Way {
 public:
  void Send(Packet packet, double now);
  std::optional<Packet> Next(double now);  // what has arrived at that time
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

// A server in this process and its peers.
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

  // Where an address leads: server://NAME/target to the server of that name; other addresses stay as they are. None: no
  // server has that name.
  struct Place {
    std::shared_ptr<ServerHere> here;  // none: the server is elsewhere, at `address`
    std::string address;               // for a server in this process only the target
  };
  std::optional<Place> Find(const std::string& address) const;

  Weather weather;
  Random chance{1};

 private:
  std::map<std::string, std::variant<std::shared_ptr<ServerHere>, std::string>, std::less<>> m_places;
};

}  // namespace engine
