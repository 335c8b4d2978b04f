// How a new player fares against bots: ./bench newcomer [MATCHES [MODE]]. One who needs a third of a second to react and aims some
// degrees beside people plays each mode by keys and mouse. It is fun while no mode kills one more than 2.5 times for each
// kill, and one lives for longer than a few seconds.
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "game/battle/score/IPointsController.h"
#include "game/data/ModeData.h"
#include "tests/ExitCode.h"
#include "tests/Hands.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

struct Fortune {
  int kills = 0, deaths = 0, place = 0;
  double seconds = 0;

  double Life() const { return seconds / std::max(deaths, 1); }
  bool IsFun() const { return kills * 2.5 >= deaths && Life() > 15; }
  void operator+=(const Fortune& other) {
    kills += other.kills;
    deaths += other.deaths;
    place += other.place;
    seconds += other.seconds;
  }
};

Fortune PlayMatch(GameModeType mode, int number) {
  TestGame game;
  Random::Shared() = Random(static_cast<std::uint64_t>(number + 1));
  game.StartWithServers({.countdown = 0});
  game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60);
  Matches().TryStartCustom(FindScene(mode), EnumName(mode), /*enableBot=*/true);
  Hands hands(game.scene, {.reaction = 0.3, .error = 3, .sidesteps = true, .degreesAFrame = 5});
  if (!hands.AwaitBattle()) return {};
  const double start = Clock::Now();
  hands.Battle();
  const StatPlayer& row = Hands::Me()->PointsController()->StatInfo();
  return {row.kills, row.deaths, row.position, Clock::Now() - start};
}

}  // namespace

int main(int count, char** words) {
  const int matches = count > 1 ? std::max(std::atoi(words[1]), 1) : 8;
  bool isFun = true;
  for (const GameModeType mode : BattleModes()) {
    if (count > 2 && EnumName(mode) != words[2]) continue;
    Fortune all;
    for (int number = 0; number < matches; ++number) all += PlayMatch(mode, number);
    std::printf("%-24s %3.0f s, %4.1f kills, %4.1f deaths, place %.1f, a death each %2.0f s\n",
                std::string(EnumName(mode)).c_str(), all.seconds / matches, double(all.kills) / matches,
                double(all.deaths) / matches, double(all.place) / matches, all.Life());
    std::fflush(stdout);
    isFun = isFun && all.IsFun();
  }
  std::puts(isFun ? "A new player has a chance" : "Bots are too strong for a new player");
  return ExitCode(isFun);
}
