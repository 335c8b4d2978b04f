#include "engine/net/links/LocalServers.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/net/Network.h"
#include "engine/net/Url.h"

namespace engine {

namespace {

constexpr double FarewellSeconds = 0.2;

}  // namespace

void Way::Send(Packet packet, double now) {
  const Weather& weather = Servers::Between();
  double arrives = now + weather.delay;
  if (weather.jitter > 0) arrives += Network::Current().servers.chance.Between(-1, 1) * weather.jitter;
  m_flights.push_back({std::move(packet), arrives});
}

std::optional<Packet> Way::Next(double now) {
  const Weather& weather = Servers::Between();
  const auto isLost = [&] {
    return weather.loss > 0 && Network::Current().servers.chance.Between(0, 1) < weather.loss;
  };
  bool isHeldUp = false;  // whether an ordered packet is still under way: those behind it have to wait
  for (auto flight = m_flights.begin(); flight != m_flights.end();) {
    const bool isOrdered = flight->packet.channel == Channel::Ordered;
    if (flight->arrives > now || (isOrdered && isHeldUp)) {
      isHeldUp |= isOrdered;
      ++flight;
    } else if (!isLost()) {
      Packet packet = std::move(flight->packet);
      m_flights.erase(flight);
      return packet;
    } else if (isOrdered) {
      flight->arrives = now + std::max(2 * weather.delay, 0.01);
    } else {
      flight = m_flights.erase(flight);
    }
  }
  return std::nullopt;
}

ServerHere::ServerHere(std::shared_ptr<Server> server) : m_server(std::move(server)) {
  m_server->send = [this](int peer, Packet packet) {
    if (const auto line = m_lines.find(peer); line != m_lines.end()) {
      line->second->toClient.Send(std::move(packet), Clock::RealNow());
    }
  };
  m_server->drop = [this](int peer) {
    if (const auto line = m_lines.find(peer); line != m_lines.end()) {
      line->second->hasServerLeft = true;
      m_lines.erase(line);
    }
  };
}

ServerHere::~ServerHere() {
  for (const auto& [peer, line] : m_lines) line->hasServerLeft = true;
  m_server->send = nullptr;
  m_server->drop = nullptr;
}

std::shared_ptr<Line> ServerHere::Connect() { return m_lines[++m_lastPeer] = std::make_shared<Line>(); }

void ServerHere::Step(double now, double utc) {
  constexpr double Older = 1000;  // seconds by which the server's clock is ahead of the game's, like another machine's
  m_server->Step(now + Older, utc);
  std::vector<int> peers;
  for (const auto& [peer, line] : m_lines) peers.push_back(peer);
  for (const int peer : peers) Serve(peer, now);
}

void ServerHere::Serve(int peer, double now) {
  const auto found = m_lines.find(peer);
  if (found == m_lines.end()) return;
  const auto line = found->second;
  if (!std::exchange(line->isOpen, true)) m_server->Opened(peer);
  while (!line->hasServerLeft) {
    const auto packet = line->toServer.Next(now);
    if (!packet) break;
    m_server->Received(peer, *packet);
  }
  const bool isOver = line->clientLeftAt && (line->toServer.IsEmpty() || now > *line->clientLeftAt + FarewellSeconds);
  if (isOver && m_lines.erase(peer)) m_server->Closed(peer);
}

void LocalServers::Step(double now, double utc) {
  const auto places = m_places;  // a copy, since a server's Step may call Servers::Set
  for (const auto& [name, place] : places) {
    if (const auto* here = std::get_if<std::shared_ptr<ServerHere>>(&place); here && *here) (*here)->Step(now, utc);
  }
}

std::optional<LocalServers::Place> LocalServers::Find(const std::string& address) const {
  const auto url = SplitUrl(address);
  if (!url || url->scheme != "server") return Place{nullptr, address};
  const auto found = m_places.find(url->host);
  if (found == m_places.end()) return std::nullopt;
  if (const auto* elsewhere = std::get_if<std::string>(&found->second)) return Place{nullptr, *elsewhere + url->target};
  const auto& here = std::get<std::shared_ptr<ServerHere>>(found->second);
  return here ? std::optional(Place{here, url->target}) : std::nullopt;
}

}  // namespace engine
