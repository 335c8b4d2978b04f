#pragma once
#include <gtest/gtest.h>

#include <list>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "backend/testing/Process.h"
#include "backend/testing/Ways.h"
#include "engine/core/Files.h"
#include "tests/OtherContent.h"

namespace game {

// For tests: the servers' program, and real clients that are processes too. `Player.cpp` tells what they hear and say.
class TestPrograms {
 public:
  explicit TestPrograms(std::string content = "") : m_content(std::move(content)) {
    if (m_content.empty()) m_content = TestBattles(m_data.Path() / "content");
    StartServers();
  }

  void StartServers() {
    m_servers.emplace(std::vector<std::string>{m_folder / "backend/backend", "--port", std::to_string(metaPort),
                                               "--rooms", std::to_string(roomPort), "--countdown", "0", "--data",
                                               m_data.Path(), "--content", m_content},
                      FailWithItsFaults);
    EXPECT_EQ(m_servers->Hear("ready", 60), "ready");
  }
  void KillServers() { m_servers->End(SIGKILL); }  // what they have stored is there when they start again

  // The command that starts a player. Other ports than the servers' belong to a relay (backend/testing/Ways.h).
  std::vector<std::string> Player(const std::string& account, int itsMetaPort, int itsRoomPort) const {
    return {m_folder / "tests/player", "http://127.0.0.1:" + std::to_string(itsMetaPort),
            "enet://127.0.0.1:" + std::to_string(itsRoomPort), account};
  }
  backend::Process& AddPlayer(int itsRoomPort) {
    return players.emplace_back(Player("phone-" + std::to_string(++m_added), metaPort, itsRoomPort), FailWithItsFaults);
  }
  backend::Process& AddPlayer() { return AddPlayer(roomPort); }

  static void AwaitLobby(backend::Process& player) {
    EXPECT_TRUE(Within(60, [&] { return player.Ask("state").ends_with(" lobby"); }));
  }
  // Sends the player from the lobby into a battle by `order`, and waits for the arrival: while one player still loads,
  // the next one might get another battle.
  static void Enter(backend::Process& player, const std::string& order) {
    AwaitLobby(player);
    player.Say(order);
    EXPECT_TRUE(Within(60, [&] { return player.Ask("lives").find(';') != std::string::npos; })) << order;
  }

  // Reads a line of a player's program. Fails if the line tells of a fault that tests/watch has noticed in that game,
  // or that the program has ended unasked.
  static void FailWithItsFaults(const std::string& line) {
    if (line.starts_with("saw ")) ADD_FAILURE() << "a player " << line;
    if (line.starts_with("ended ")) ADD_FAILURE() << "a program " << line;
  }

  static double Now() {  // in seconds
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
  }
  static void Wait(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }
  // Waits until `holds` is true; false: it wasn't within so many seconds.
  template <class Holds> static bool Within(double seconds, Holds holds) {
    for (const double end = Now() + seconds; !holds(); Wait(0.05)) {
      if (Now() > end) return false;
    }
    return true;
  }

  // Whether all play in the same battle.
  bool FightTogether() {
    std::set<std::string> battles;
    for (backend::Process& player : players) battles.insert(Battle(player));
    return battles.size() == 1 && battles.begin()->starts_with(std::to_string(players.size()) + " in ");
  }

  const int metaPort = backend::FreePort(SOCK_STREAM), roomPort = backend::FreePort(SOCK_DGRAM);
  std::list<backend::Process> players;

 private:
  // "3 in match-12": people and room of the battle. Outside of one: the whole answer to "state".
  static std::string Battle(backend::Process& player) {
    const std::string state = player.Ask("state");
    const std::size_t people = state.find(" people"), room = state.find(" in ");
    if (people == state.npos || room == state.npos) return state;
    return state.substr(people - 1, 1) + state.substr(room, state.find(' ', room + 4) - room);
  }

  const std::filesystem::path m_folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  std::string m_content;
  const engine::TemporaryFolder m_data;
  std::optional<backend::Process> m_servers;
  int m_added = 0;
};

}  // namespace game
