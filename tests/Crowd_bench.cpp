// Eight real clients in one match over bad ways: ./bench crowd [MODE]. Each is a process of its own that plays by keys and
// mouse. One comes late, the one that runs the match is killed, and one sleeps until it is dropped, and comes back. Tells
// which score the others have seen, and fails when two have seen different ones.
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <map>
#include <string>
#include <thread>

#include "backend/testing/BadWay.h"
#include "engine/assets/Record.h"
#include "game/meta/GameModeType.h"
#include "tests/ShortBattles.h"
#include "tests/TestPrograms.h"

namespace {

using namespace game;
using namespace std::chrono_literals;
using std::this_thread::sleep_for;

constexpr int BattleSeconds = 120;

class Crowd {
 public:
  explicit Crowd(GameModeType mode) : m_mode(EnumName(mode)) {}

  bool Play() {
    for (int i = 0; i < 7; ++i) Add();
    for (backend::Process& player : m_players) Fight(player);
    if (!Are(7)) {
      for (backend::Process& player : m_players)
        std::printf("  %s\n  %s\n", Ask(player, "match").c_str(), Ask(player, "log").c_str());
      return false;
    }
    sleep_for(10s);
    Fight(Add());
    sleep_for(15s);
    KillMaster();
    Sleep(m_players.front());
    return DoAllAgree();
  }

 private:
  backend::Process& Add() {
    backend::BadWay& way = m_ways.emplace_back(m_programs.roomPort);
    way.delayMs = 120, way.jitterMs = 40;
    return m_programs.AddPlayer(way.port);
  }
  void Fight(backend::Process& player) {
    player.Hear("lobby", 60);
    player.Say("fight " + m_mode);
    player.Say("hunt");
  }

  static std::string Ask(backend::Process& player, const std::string& question) {
    player.Say(question);
    return player.Hear(question, 5);
  }
  bool Are(int people) {
    const std::string words = "running " + std::to_string(people) + " people";
    const auto areThere = [&](auto& player) { return Ask(player, "match").find(words) != std::string::npos; };
    for (int tries = 0; tries < 120; ++tries, sleep_for(500ms)) {
      if (std::ranges::all_of(m_players, areThere)) return true;
    }
    return false;
  }

  void KillMaster() {
    const auto isMaster = [](auto& player) { return Ask(player, "match").ends_with("master"); };
    const auto master = std::ranges::find_if(m_players, isMaster);
    m_players.erase(master == m_players.end() ? m_players.begin() : master);
  }
  void Sleep(backend::Process& player) {
    player.Signal(SIGSTOP);
    sleep_for(8s);
    player.Signal(SIGCONT);
    Fight(player);
  }

  bool DoAllAgree() {
    constexpr int Patience = 4 * BattleSeconds;  // overtime lasts while somebody comes back to the wagon
    std::map<backend::Process*, std::string> ends;
    for (int tries = 0; tries < 2 * Patience && ends.size() < m_players.size(); ++tries, sleep_for(500ms)) {
      for (backend::Process& player : m_players) {
        const std::string told = ends.contains(&player) ? "" : Ask(player, "result");
        if (const auto end = told.find("winner"); end != told.npos) ends[&player] = told.substr(end);
      }
    }
    std::map<std::string, int> views;
    for (backend::Process& player : m_players) {
      ++views[ends.contains(&player) ? ends[&player] : "no end: " + Ask(player, "match")];
    }
    for (const auto& [view, count] : views) std::printf("  %d: %s\n", count, view.c_str());
    return views.size() == 1 && ends.size() == m_players.size();
  }

  const std::string m_mode;
  const engine::TemporaryFolder m_folder;
  std::list<backend::BadWay> m_ways;
  TestPrograms m_programs{ShortBattles(m_folder.Path(), BattleSeconds)};
  std::list<backend::Process>& m_players = m_programs.players;
};

}  // namespace

int main(int count, char** words) {
  int failures = 0;
  for (const GameModeType mode : BattleModes) {
    if (count > 1 && EnumName(mode) != words[1]) continue;
    std::printf("%s\n", std::string(EnumName(mode)).c_str());
    if (!Crowd(mode).Play()) ++failures, std::puts("  <-- they don't agree");
    std::fflush(stdout);
  }
  return failures;
}
