// ./bench load [PLAYERS]: what a player costs the servers, by default among 8, 80 and 400 players. They come over real
// sockets of this machine, but without their games, and fight in battles of eight. Fails when a player finds no battle
// or drops out, is sent more datagrams than their own battle needs, or costs more than among fewer players.
#include <algorithm>
#include <cstdio>
#include <list>
#include <memory>
#include <set>

#include "backend/testing/Process.h"
#include "backend/testing/Ways.h"
#include "engine/core/PlainText.h"
#include "tests/LoadPlayer.h"

namespace {

using namespace game;
using backend::FreePort;

constexpr int MostPlayers = 800;    // each needs an open file, and a process may have about a thousand
constexpr int FromOneAddress = 50;  // players; the room server lets in a few more
// Datagrams a second to each player. Each gets 25 packets with states, 21 with calls of the other seven players, and 4
// answers; many packets share a datagram.
constexpr double MostDatagrams = 50;

// The servers' program, and its players.
class Crowd {
 public:
  struct Cost {
    double meta = 0, rooms = 0;  // seconds of a processor
    double datagrams = 0, bytes = 0;

    double Processor() const { return meta + rooms; }
  };

  explicit Crowd(int players) {
    if (m_servers.Hear("ready") != "ready") throw std::runtime_error("The servers don't start");
    StartEnet();
    ENetAddress rooms{.port = static_cast<std::uint16_t>(m_roomPort)};
    enet_address_set_host(&rooms, "127.0.0.1");
    for (int i = 0; i < players; ++i) {
      if (i % FromOneAddress == 0) AddAddress();
      m_players.emplace_back(i, enet_host_connect(m_hosts.back().get(), &rooms, EnetChannels, 0), answers);
    }
  }

  void Play(double seconds) {
    for (const double end = Now() + seconds; Now() < end;) {
      for (const Host& host : m_hosts) Serve(*host);
      for (LoadPlayer& player : m_players) player.Play(Now());
      m_io.restart();
      m_io.run_for(std::chrono::milliseconds(1));
    }
  }

  bool IsInBattles() const {
    constexpr std::size_t heads = 8;
    std::set<std::string> rooms;
    for (const LoadPlayer& player : m_players) rooms.insert(player.Room());
    return std::ranges::all_of(m_players, &LoadPlayer::IsInBattle) &&
           rooms.size() == (m_players.size() + heads - 1) / heads;
  }

  // What a player costs each second, on average over `seconds`.
  Cost Measure(double seconds) {
    const Cost before = Count();
    Play(seconds);
    const Cost after = Count();
    const double share = 1 / seconds / static_cast<double>(m_players.size());
    return {(after.meta - before.meta) * share, (after.rooms - before.rooms) * share,
            (after.datagrams - before.datagrams) * share, (after.bytes - before.bytes) * share};
  }

  std::size_t Memory() const { return m_servers.Memory(); }

  LoadPlayer::Answers answers;

 private:
  using Host = std::unique_ptr<ENetHost, decltype(&enet_host_destroy)>;

  void AddAddress() {
    ENetAddress own{};
    enet_address_set_host(&own, ("127.0.0." + std::to_string(2 + m_hosts.size())).c_str());
    m_hosts.emplace_back(CreateEnetHost(&own, FromOneAddress), enet_host_destroy);
  }

  void Serve(ENetHost& host) {
    ENetEvent event;
    while (enet_host_service(&host, &event, 0) > 0) {
      auto& player = *static_cast<LoadPlayer*>(event.peer->data);
      if (event.type == ENET_EVENT_TYPE_CONNECT) player.SignIn(m_io, m_metaPort);
      if (event.type == ENET_EVENT_TYPE_RECEIVE) player.Hear(TakeFromEnet(event));
      if (event.type == ENET_EVENT_TYPE_DISCONNECT) player.DropOut();
    }
  }

  // What all players have cost so far.
  Cost Count() const {
    constexpr double frame = 28;  // bytes of IP and UDP around each datagram
    const std::vector<double> threads = m_servers.ProcessorTimes();
    Cost cost{.meta = threads.front(), .rooms = threads.back()};
    for (const Host& host : m_hosts) {
      cost.datagrams += host->totalReceivedPackets;
      cost.bytes += host->totalReceivedData + frame * host->totalReceivedPackets;
    }
    return cost;
  }

  const int m_metaPort = FreePort(SOCK_STREAM), m_roomPort = FreePort(SOCK_DGRAM);
  const TemporaryFolder m_data;
  backend::Process m_servers{{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../backend/backend",
                              "--port", std::to_string(m_metaPort), "--rooms", std::to_string(m_roomPort),
                              "--countdown", "0", "--data", m_data.Path()}};
  boost::asio::io_context m_io;
  std::vector<Host> m_hosts;
  std::list<LoadPlayer> m_players;
};

// The median and the 99th percentile, in ms.
std::string Describe(std::vector<double>& answers) {
  if (answers.empty()) return "none";
  std::ranges::sort(answers);
  char text[32];
  std::snprintf(text, sizeof text, "%.1f, %.1f", answers[answers.size() / 2] * 1000,
                answers[answers.size() * 99 / 100] * 1000);
  return text;
}

// Measures what each of so many players costs, and prints it as a row. None: not all were in battles of eight.
std::optional<Crowd::Cost> Try(int players) {
  constexpr double patience = 20, measured = 8;
  Crowd crowd(players);
  for (const double end = Now() + patience; !crowd.IsInBattles() && Now() < end;) crowd.Play(0.1);
  crowd.Play(2);  // until the rush is over
  crowd.answers = {};
  const Crowd::Cost cost = crowd.Measure(measured);
  std::printf("%7d %9.2f %10.2f %10.1f %4.1f %11zu    %-12s %s\n", players, cost.meta * 1000, cost.rooms * 1000,
              cost.datagrams, cost.bytes / 1000, crowd.Memory() >> 20, Describe(crowd.answers.meta).c_str(),
              Describe(crowd.answers.rooms).c_str());
  std::fflush(stdout);
  return crowd.IsInBattles() ? std::optional(cost) : std::nullopt;
}

}  // namespace

int main(int count, char** words) {
  std::vector<int> sizes{8, 80, 400};
  if (count > 1) sizes = {ReadNumber<int>(words[1]).value_or(0)};
  if (count > 2 || sizes.front() < 1 || sizes.front() > MostPlayers) {
    std::fprintf(stderr, "./bench load [PLAYERS]: 1 to %d\n", MostPlayers);
    return 2;
  }
  std::puts(
      "         each player costs, a second                        answers, ms: median, slowest of 100\n"
      "players  meta, ms  rooms, ms  datagrams   KB  memory, MB    meta         rooms");
  bool isGood = true;
  const auto expect = [&](bool holds, const char* fault) {
    if (!holds) std::printf("        %s <--\n", fault);
    isGood = isGood && holds;
  };
  double least = 1;
  for (const int players : sizes) {
    const std::optional<Crowd::Cost> cost = Try(players);
    expect(cost.has_value(), "not all are in battles of eight");
    if (!cost) continue;
    expect(cost->datagrams <= MostDatagrams, "too many datagrams");
    expect(cost->Processor() <= least, "a player costs more than among fewer");
    least = std::min(least, cost->Processor());
  }
  return isGood ? 0 : 1;
}
