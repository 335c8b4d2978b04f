// ./bench crowd [SECONDS [SEED [BATTLE_SECONDS]]]: eight real clients play on the real servers, over a long way that
// loses packets. At random they press Play, Stop and Lobby, hang, are killed and come back. That happens most often to
// clients that run a battle for the others. Short battles show many beginnings. Fails when a client takes too long to
// get into the lobby or a battle, is refused twice in a row, plays in a battle that lacks people, or sees another score
// or wagon than others.
#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <deque>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <thread>

#include "engine/core/PlainText.h"
#include "engine/core/Random.h"
#include "tests/ExitCode.h"
#include "tests/OtherContent.h"
#include "tests/TestPrograms.h"

namespace {

using namespace game;
using namespace std::chrono_literals;

constexpr std::size_t Heads = 6;        // people and bots in a battle
constexpr std::size_t SightsKept = 10;  // a client's reports of its last two seconds
constexpr double MostStanding = 15;     // seconds that a client may take into the lobby or a battle
constexpr double MostIncomplete = 20;   // seconds that a client may play in a battle that lacks people
constexpr double MostApart = 8;         // seconds that a client may see another score or wagon than others
constexpr double MostSilent = 90;       // seconds until a client answers; a busy machine starts one in half a minute

double Now() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// What a client tells of itself.
struct Sight {
  double now = 0;  // seconds by the client's own clock, which is late on a busy machine
  std::string phase = "starting", room;
  std::size_t people = 0, bots = 0;
  float wagon = 0;
  std::map<std::string, std::string> facts = {};  // the battle's, which all clients should see alike
  std::string end = {};                           // the battle's winner, score and table
  bool isMaster = false;

  bool IsRunning() const { return phase == "running"; }
  bool IsUnbegun() const {
    return phase == "starting" || phase == "searching" || phase == "loading" || phase == "outside" ||
           phase == "waiting";
  }

  static Sight Read(const std::string& told) {
    Sight sight;
    char phase[16] = "";
    std::sscanf(told.c_str(), "state %lf %15s %zu people %zu bots %*d s %*s %*s points wagon %f", &sight.now, phase,
                &sight.people, &sight.bots, &sight.wagon);
    sight.phase = phase;
    sight.isMaster = told.find(" master") != told.npos;
    const auto room = told.find(" in "), end = told.find("winner ");
    if (room == told.npos) return sight;
    std::istringstream rest(told.substr(room + 4));
    rest >> sight.room;
    if (end != told.npos) sight.end = told.substr(end);
    for (std::string fact; end == told.npos && rest >> fact;)
      sight.facts[fact.substr(0, fact.find('='))] = fact.substr(fact.find('=') + 1);
    return sight;
  }
};

struct Client {
  std::string account;
  std::unique_ptr<backend::LongWay> metaWay;
  std::unique_ptr<backend::BadWay> roomWay;
  std::unique_ptr<backend::Process> process = nullptr;  // none: killed
  Sight sees = {};
  std::string told = {};
  bool isAsleep = false, wantsBattle = false;
  double next = 0;                               // when the client acts again
  double since = 0;                              // by its own clock: when it began to wait for the lobby or a battle
  double complete = 0;                           // by its own clock: when its battle last had all people
  std::map<std::string, double> disagreed = {};  // by fact: since when others see it differently
  int refusals = 0;                              // in a row
  std::set<std::string> complaints = {};
  std::deque<Sight> lately = {};

  // The facts that this client and the other one see differently. Clients hear of a kill at different moments. So it is
  // no difference if one of them has lately seen what the other one sees now.
  std::map<std::string, std::string> Differences(const Client& other) const {
    const auto valueOf = [](const Sight& sight, const std::string& name) {
      const auto found = sight.facts.find(name);
      return found == sight.facts.end() ? "none" : found->second;
    };
    const auto hasSeen = [&](const Client& client, const std::string& name, const std::string& value) {
      return std::ranges::any_of(client.lately, [&](const Sight& sight) { return valueOf(sight, name) == value; });
    };
    std::map<std::string, std::string> all = sees.facts, differences;
    all.insert(other.sees.facts.begin(), other.sees.facts.end());
    for (const auto& [name, value] : all) {
      const std::string mine = valueOf(sees, name), theirs = valueOf(other.sees, name);
      if (!hasSeen(*this, name, theirs) && !hasSeen(other, name, mine)) differences[name] = mine + ", not " + theirs;
    }
    if (std::abs(sees.wagon - other.sees.wagon) >= 0.05f) differences["wagon"] = "at another place";
    return differences;
  }
};

class Crowd {
 public:
  Crowd(std::uint64_t seed, int battleSeconds)
      : m_programs{ShortBattles(m_folder.Path(), battleSeconds)}, m_chance(seed) {
    for (std::size_t i = 0; i < m_clients.size(); ++i) {
      m_clients[i] = {.account = "phone-" + std::to_string(i + 1),
                      .metaWay = std::make_unique<backend::LongWay>(m_programs.metaPort, 60),
                      .roomWay = std::make_unique<backend::BadWay>(m_programs.roomPort),
                      .next = static_cast<double>(i)};
    }
  }

  bool Play(double seconds) {
    while (Now() < seconds) {
      Look();
      for (Client& client : m_clients) {
        if (Now() >= client.next) Act(client);
      }
      std::this_thread::sleep_for(200ms);
    }
    for (const auto& [what, count] : m_counts) std::printf("%5d %s\n", count, what.c_str());
    for (const auto& [what, longest] : m_longest) std::printf("%5.1f s at most %s\n", longest, what.c_str());
    std::printf("%5d faults\n", m_faults);
    return m_faults == 0;
  }

 private:
  void Fault(Client& client, const std::string& what) {
    if (!client.complaints.insert(what).second) return;
    ++m_faults;
    std::printf("%5.0f s  %s %s: %s\n", Now(), client.account.c_str(), what.c_str(), client.told.c_str());
    client.process->Say("log");
    std::printf("         %s\n", client.process->Hear("log", 5).c_str());
    std::fflush(stdout);
  }
  void Measure(Client& client, const std::string& what, double since, double most) {
    const double lasted = client.sees.now - since;
    m_longest[what] = std::max(m_longest[what], lasted);
    if (lasted > most) Fault(client, what);
  }

  // --- What the clients see

  void Look() {
    const auto isThere = [](const Client& client) { return client.process && !client.isAsleep; };
    for (Client& client : m_clients) {
      if (isThere(client)) client.process->Say("state");
    }
    for (Client& client : m_clients) {
      if (!isThere(client)) continue;
      client.told = client.process->Hear("state", MostSilent);
      if (!client.told.empty()) {
        Notice(client, Sight::Read(client.told));
        continue;
      }
      Fault(client, "has ended or hangs");
      client.process.reset();  // Act() starts the client again
    }
    for (Client& client : m_clients) {
      if (!isThere(client)) continue;
      if (client.sees.IsRunning()) Compare(client);
      CompareEnds(client);
    }
  }

  void Notice(Client& client, Sight sight) {
    const Sight before = std::exchange(client.sees, std::move(sight));
    const Sight& now = client.sees;
    client.lately.push_back(now);
    if (client.lately.size() > SightsKept) client.lately.pop_front();
    if (now.phase != before.phase) client.complaints.clear(), OnPhase(client, before);
    if (now.IsUnbegun()) Measure(client, "stands in what hasn't begun", client.since, MostStanding);
    if (!now.IsRunning() || now.people + now.bots >= Heads) client.complete = now.now;
    if (now.IsRunning()) Measure(client, "plays in a battle that lacks people", client.complete, MostIncomplete);
  }

  void OnPhase(Client& client, const Sight& before) {
    const Sight& now = client.sees;
    if (!now.IsUnbegun() || !before.IsUnbegun()) client.since = now.now;
    if (now.IsRunning()) {
      client.disagreed.clear();
      client.refusals = 0;
      client.wantsBattle = false;
      if (m_rooms.insert(now.room).second) ++m_counts["battles"];
      ++m_counts["times somebody has come into a battle"];
    }
    const bool isRefused =
        client.wantsBattle &&
        (now.phase == "dialog" || (now.phase == "lobby" && before.phase != "starting" && before.phase != "dialog"));
    if (isRefused) {
      ++m_counts["refusals"];
      if (++client.refusals > 1) Fault(client, "is refused twice in a row");
    }
    if (now.phase == "lobby" || now.phase == "dialog")
      client.next = std::min(client.next, Now() + m_chance.Between(0.5f, 4));
    if (now.phase == "ended") ++m_counts["times somebody has seen a battle's end"];
    if (now.phase == "winners") client.next = Now() + 3;
  }

  // Compares what the client sees with what all others in its battle see.
  void Compare(Client& client) {
    std::map<std::string, double> disagreed;
    for (const Client& other : m_clients) {
      const bool isWithMe = &other != &client && other.process && !other.isAsleep && other.sees.IsRunning() &&
                            other.sees.room == client.sees.room;
      if (!isWithMe) continue;
      for (const auto& [fact, difference] : client.Differences(other)) {
        const double since = client.disagreed.try_emplace(fact, client.sees.now).first->second;
        disagreed[fact] = since;
        if (client.sees.now - since > MostApart) client.told = other.account + " about " + fact + ": " + difference;
      }
    }
    client.disagreed = std::move(disagreed);
    for (const auto& [fact, since] : client.disagreed)
      Measure(client, "sees another battle than others", since, MostApart);
  }

  void CompareEnds(Client& client) {
    if (client.sees.end.empty()) return;
    const std::string& end = m_ends.try_emplace(client.sees.room, client.sees.end).first->second;
    if (end == client.sees.end) return;
    client.told += " | others: " + end;
    Fault(client, "sees another end than others");
  }

  // --- What the clients do

  void Say(Client& client, const std::string& what) {
    client.process->Say(what);
    ++m_counts["x " + what];
  }
  void Begin(Client& client) {
    client.process = std::make_unique<backend::Process>(
        m_programs.Player(client.account, client.metaWay->port, client.roomWay->port), TestPrograms::FailWithItsFaults);
    client.process->Say("hunt");
    client.sees = {};
    client.since = 0;
    client.wantsBattle = false;
    ++m_counts["x come"];
  }
  void Act(Client& client) {
    client.next = Now() + m_chance.Between(2, 20);
    if (!client.process) return Begin(client);
    if (std::exchange(client.isAsleep, false)) {
      client.process->Signal(SIGCONT);
      client.since = client.complete = client.sees.now;
      client.disagreed.clear();
      client.wantsBattle = false;
      return;
    }
    const std::string& phase = client.sees.phase;
    if (phase == "dialog") return Say(client, "ok");
    if (phase == "winners") {
      client.wantsBattle = false;
      return Say(client, "lobby");
    }
    if (phase == "lobby") {
      client.wantsBattle = true;
      return Say(client, "play");
    }
    if (phase == "starting") return;
    Disturb(client);
  }

  // By chance kills the client, stops it for a while or sends it to the lobby; most often one that runs a battle.
  void Disturb(Client& client) {
    const int chance = m_chance.Below(client.sees.isMaster ? 6 : 20);
    const bool isSearching = client.sees.phase == "searching";
    if (chance > 3) return;
    client.wantsBattle = false;
    client.refusals = 0;
    if (chance == 0) {
      client.process.reset();
      client.next = Now() + m_chance.Between(0.5f, 10);
      ++m_counts["x killed"];
    } else if (chance == 1) {
      client.process->Signal(SIGSTOP);
      client.isAsleep = true;
      client.next = Now() + m_chance.Between(1, 25);
      ++m_counts["x dropped out"];
    } else {
      Say(client, isSearching ? "stop" : "lobby");
    }
  }

  const engine::TemporaryFolder m_folder;
  TestPrograms m_programs;
  engine::Random m_chance;
  std::array<Client, 8> m_clients;
  std::set<std::string> m_rooms;
  std::map<std::string, std::string> m_ends;  // how the battle of each room ended, as the first client told
  std::map<std::string, int> m_counts;
  std::map<std::string, double> m_longest;
  int m_faults = 0;
};

}  // namespace

int main(int count, char** words) {
  const auto number = [&](int index, int usual) {
    return count > index ? engine::ReadNumber<int>(words[index]).value_or(usual) : usual;
  };
  const int seconds = number(1, 600), seed = number(2, 1), battleSeconds = number(3, 75);
  return ExitCode(Crowd(static_cast<std::uint64_t>(seed), battleSeconds).Play(seconds));
}
