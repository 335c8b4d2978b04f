// ./bench friends [TIMES [SEED [MODE]]]: do friends who press Play together get into the same battle? One to four real
// clients press it within three seconds, on the real servers. In the battle they first touch nothing, then all fire at
// once. Then one of them leaves and comes back. Fails when they are apart, or when one of them sees something
// impossible.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <set>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/PlainText.h"
#include "engine/core/Random.h"
#include "tests/ExitCode.h"
#include "tests/TestPrograms.h"

namespace {

using namespace game;
using namespace std::chrono_literals;

// The room of the player's battle; empty: the player is in no running battle yet.
std::string RoomOf(backend::Process& player) {
  player.Say("state");
  const std::string told = player.Hear("state"), sign = " in ";
  const auto room = told.find(sign);
  if (!told.starts_with("state") || told.find(" running ") == told.npos || room == told.npos) return "";
  return told.substr(room + sign.size(), told.find(' ', room + sign.size()) - room - sign.size());
}

std::string AwaitBattle(backend::Process& player) {
  std::string room;
  for (int tries = 0; tries < 60 && (room = RoomOf(player)).empty(); ++tries) std::this_thread::sleep_for(500ms);
  return room;
}

// False: the friends don't come into one battle.
bool Play(std::span<backend::Process* const> friends, const std::string& mode, engine::Random& chance) {
  const std::string wish = mode.empty() ? "play" : "fight " + mode;
  for (backend::Process* player : friends) {
    player->Say(wish);
    std::this_thread::sleep_for(chance.Between(0, 1) * 1s);
  }
  std::set<std::string> rooms;
  for (backend::Process* player : friends) rooms.insert(AwaitBattle(*player));
  std::this_thread::sleep_for(9s);
  for (int shots = 0; shots < 12; ++shots, std::this_thread::sleep_for(100ms)) {
    for (backend::Process* player : friends) player->Say("throw");
  }
  backend::Process& last = *friends.back();
  last.Say("lobby");
  last.Hear("lobby", 60);
  last.Say(wish);
  if (const std::string room = AwaitBattle(last); friends.size() > 1) rooms.insert(room);
  std::this_thread::sleep_for(5s);
  std::printf("%zu friends in %zu battles%s\n", friends.size(), rooms.size(), rooms.size() == 1 ? "" : " <--");
  std::fflush(stdout);
  for (backend::Process* player : friends) player->Say("lobby");
  for (backend::Process* player : friends) player->Hear("lobby", 60);
  return rooms.size() == 1;
}

}  // namespace

int main(int count, char** words) {
  const auto number = [&](int index) { return count > index ? engine::ReadNumber<int>(words[index]) : std::nullopt; };
  engine::Random chance(static_cast<std::uint64_t>(number(2).value_or(1)));
  const engine::TemporaryFolder folder;
  TestPrograms programs(ShortBattles(folder.Path(), 240));
  std::vector<backend::Process*> friends;
  for (int i = 0; i < 4; ++i) {
    friends.push_back(&programs.AddPlayer());
    friends.back()->Hear("lobby", 60);
  }
  const std::string mode = count > 3 ? words[3] : "";
  int bad = 0;
  const int times = number(1).value_or(10);
  for (int i = 0; i < times; ++i)
    bad += !Play(std::span(friends).first(friends.size() - std::size_t(i) % friends.size()), mode, chance);
  std::printf("%d of %d times they were apart\n", bad, times);
  return ExitCode(bad == 0);
}
