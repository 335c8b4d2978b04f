// One to four friends on the real servers press Play within three seconds, and then touch nothing: ./bench friends [TIMES
// [SEED [MODE]]]. Fails when somebody begins inside another one or in an opponent's sight, is moved before his own eyes,
// falls within 8 s, or plays elsewhere than the others.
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
#include "tests/TestPrograms.h"

namespace {

using namespace game;
using namespace std::chrono_literals;

// What one of them tells of the beginning, as in tests/Beginning.h.
struct Begun {
  float seconds = 0, shared = 0, seen = 0, thrown = 0, fallen = 0;
  bool IsGood() const {
    return seconds > 0 && shared < 0.2f && seen < 0.2f && thrown < 0.5f && (fallen == 0 || fallen > 8);
  }
};

Begun Ask(backend::Process& player) {
  player.Say("begun");
  Begun begun;
  std::sscanf(player.Hear("begun").c_str(),
              "begun %f s, %f in somebody, %f in an opponent's sight, thrown %f m, fallen after %f", &begun.seconds,
              &begun.shared, &begun.seen, &begun.thrown, &begun.fallen);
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

bool Play(std::span<backend::Process* const> friends, const std::string& mode, engine::Random& chance) {
  for (backend::Process* player : friends) {
    player->Say(mode.empty() ? "play" : "fight " + mode);
    std::this_thread::sleep_for(chance.Between(0, 1) * 1s);
  }
  std::set<std::string> rooms;
  for (backend::Process* player : friends) {
    std::string room;
    for (int tries = 0; tries < 60 && (room = RoomOf(*player)).empty(); ++tries) std::this_thread::sleep_for(500ms);
    rooms.insert(room);
  }
  std::this_thread::sleep_for(9s);
  bool isGood = rooms.size() == 1;
  for (backend::Process* player : friends) {
    const Begun begun = Ask(*player);
    isGood = isGood && begun.IsGood();
    std::printf("%9.1f %4.1f %6.1f %6.1f%s", double(begun.shared), double(begun.seen), double(begun.thrown),
                double(begun.fallen), begun.IsGood() ? "    " : " <--");
  }
  std::printf("%s\n", rooms.size() == 1 ? "" : " in different battles <--");
  std::fflush(stdout);
  for (backend::Process* player : friends) player->Say("lobby");
  for (backend::Process* player : friends) player->Hear("lobby", 60);
  return isGood;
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
  std::puts("Of each: seconds in somebody, seconds in sight, metres thrown, seconds until he fell");
  int bad = 0;
  const int times = number(1).value_or(10);
  for (int i = 0; i < times; ++i)
    bad += !Play(std::span(friends).first(friends.size() - std::size_t(i) % friends.size()), mode, chance);
  std::printf("%d of %d beginnings were bad\n", bad, times);
  return bad > 0;
}
