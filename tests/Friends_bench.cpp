// Four friends on the real servers press Play within three seconds, and then touch nothing: ./bench friends [TIMES [SEED]].
// Fails when somebody begins inside another one, is moved before his own eyes, or plays elsewhere than the others.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <set>
#include <string>
#include <thread>

#include "engine/core/PlainText.h"
#include "engine/core/Random.h"
#include "tests/TestPrograms.h"

namespace {

using namespace game;
using namespace std::chrono_literals;

// What one of them tells of the beginning, as in tests/Beginning.h.
struct Begun {
  float seconds = 0, shared = 0, thrown = 0;
  bool IsGood() const { return seconds > 0 && shared < 0.2f && thrown < 0.5f; }
};

Begun Ask(backend::Process& player) {
  player.Say("begun");
  Begun begun;
  std::sscanf(player.Hear("begun").c_str(), "begun %f s, %f in somebody, thrown %f", &begun.seconds, &begun.shared,
              &begun.thrown);
  return begun;
}

// Its name; none: it isn't there yet.
std::string RoomOf(backend::Process& player) {
  player.Say("state");
  const std::string told = player.Hear("state"), sign = " in ";
  const auto room = told.find(sign);
  if (!told.starts_with("state") || told.find(" running ") == told.npos || room == told.npos) return "";
  return told.substr(room + sign.size(), told.find(' ', room + sign.size()) - room - sign.size());
}

bool Play(TestPrograms& programs, engine::Random& chance) {
  for (backend::Process& player : programs.players) {
    player.Say("play");
    std::this_thread::sleep_for(chance.Between(0, 1) * 1s);
  }
  std::set<std::string> rooms;
  bool isGood = true;
  for (backend::Process& player : programs.players) {
    std::string room;
    for (int tries = 0; tries < 60 && (room = RoomOf(player)).empty(); ++tries) std::this_thread::sleep_for(500ms);
    rooms.insert(room);
  }
  std::this_thread::sleep_for(5s);
  for (backend::Process& player : programs.players) {
    const Begun begun = Ask(player);
    isGood = isGood && begun.IsGood();
    std::printf("  %4.1f s, %3.1f in somebody, thrown %4.1f m%s", double(begun.seconds), double(begun.shared),
                double(begun.thrown), begun.IsGood() ? "    " : " <--");
  }
  std::printf("%s\n", rooms.size() == 1 ? "" : " in different battles <--");
  std::fflush(stdout);
  for (backend::Process& player : programs.players) player.Say("lobby");
  for (backend::Process& player : programs.players) player.Hear("lobby", 60);
  return isGood && rooms.size() == 1;
}

}  // namespace

int main(int count, char** words) {
  const auto number = [&](int index) { return count > index ? engine::ReadNumber<int>(words[index]) : std::nullopt; };
  engine::Random chance(static_cast<std::uint64_t>(number(2).value_or(1)));
  const engine::TemporaryFolder folder;
  TestPrograms programs(ShortBattles(folder.Path(), 240));
  for (int i = 0; i < 4; ++i) programs.AddPlayer().Hear("lobby", 60);
  int bad = 0;
  const int times = number(1).value_or(10);
  for (int i = 0; i < times; ++i) bad += !Play(programs, chance);
  std::printf("%d of %d beginnings were bad\n", bad, times);
  return bad > 0;
}
