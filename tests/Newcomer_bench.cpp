// ./bench newcomer [BATTLES [MODE]]: do people have a chance against bots? A poor, an average and a good player fight
// by keys and mouse in "Free for all" and "Team battle", or only in MODE. They do so at each level that brings other
// bots or guns, with a gun of that level. Then bought guns are compared with the first one. An arrow marks what is no
// fun, as far as so many battles can tell. To make bots better, let them see, dodge, flee and hide better, but never
// aim like machines.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "backend/meta/ProfileKeys.h"
#include "backend/meta/Tables.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/ModeData.h"
#include "tests/Elsewhere.h"
#include "tests/Hands.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

// One battle of one person. Travels as JSON from the process that played it.
struct Fortune {
  int kills = 0, deaths = 0;
  int place = 0;  // in the battle's result: 1 to 6
  float seconds = 0;
  std::vector<std::string> faults;

  static void Fields(auto&& field) {
    using T = Fortune;
    field(engine::Names<&T::kills, &T::deaths, &T::place, &T::seconds, &T::faults>);
  }
};
using Fortunes = std::vector<Fortune>;

enum Person { Poor, Average, Good };
constexpr struct {
  const char* name;
  Skill skill;
} People[] = {{"poor", {.reaction = 0.5, .error = 5, .degreesAFrame = 4}},
              {"average", {.reaction = 0.3, .error = 3, .sidesteps = true, .degreesAFrame = 5}},
              {"good", {.reaction = 0.2, .error = 1.5f, .sidesteps = true, .degreesAFrame = 8}}};

// What is no fun, and for whom. `spare` rates one battle: below 0 it was no fun. What counts is the mean over all
// battles.
constexpr struct {
  Person person;
  const char* what;
  double (*spare)(const Fortune&);
} Limits[] = {
    {Poor, "last in every second battle", [](const Fortune& battle) { return battle.place < 6 ? 0.5 : -0.5; }},
    {Average, "behind the middle", [](const Fortune& battle) { return 3.5 - battle.place; }},
    {Average, "dies too often for a kill", [](const Fortune& battle) { return 1.5 * battle.kills - battle.deaths; }},
    {Average, "lives too short", [](const Fortune& battle) { return battle.seconds - 15.0 * battle.deaths; }},
    {Good, "not among the first two", [](const Fortune& battle) { return 2.0 - battle.place; }},
};

struct Rank {
  int level, gun;  // as numbered in the catalogue
};
constexpr Rank Ranks[] = {{1, 1}, {3, 3}, {4, 3}, {7, 7}, {10, 10}};

double Mean(const Fortunes& battles, auto&& value) {
  double sum = 0;
  for (const Fortune& battle : battles) sum += value(battle);
  return sum / static_cast<double>(battles.size());
}

// Whether the mean of `spare` is below 0, and not just by chance: by more than twice its standard error.
bool IsMissing(const Fortunes& battles, double (*spare)(const Fortune&)) {
  const double mean = Mean(battles, spare);
  const double variance = Mean(battles, [&](const Fortune& battle) { return std::pow(spare(battle) - mean, 2); });
  return mean < -2 * std::sqrt(variance / std::max(static_cast<double>(battles.size()) - 1, 1.0));
}

// Whoever signs in has the rank's level, and carries its gun.
std::filesystem::path ContentFor(const Rank& rank, const std::filesystem::path& folder) {
  namespace keys = backend::keys;
  const backend::Tables tables = backend::Tables::Load("build/content/meta");
  return OtherTable(folder, "accounts", [&](backend::Json& accounts) {
    backend::Json& player = accounts["player"];
    player[keys::Money][keys::Experience] = backend::FindBy(tables.cfg["tiers"], "id", rank.level)->at("exp");
    player[keys::Hands[0]][keys::WeaponId] = player[keys::Weapons][0][keys::WeaponId] = rank.gun;
  });
}

Fortune PlayOne(GameModeType mode, const Rank& rank, const Skill& skill, int number) {
  const TemporaryFolder folder;
  TestGame game;
  Fortune fortune;
  game.watcher.Noticed += [&](const std::string& fault) { fortune.faults.push_back(fault); };
  const auto seed = static_cast<std::uint64_t>(number + 1);
  Random::Shared() = Random(seed);
  game.StartWithServers({.content = ContentFor(rank, folder.Path() / "content"), .countdown = 0, .seed = seed});
  game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60);
  Matches().TryStartCustom(FindScene(mode, number), EnumName(mode), /*enableBot=*/true);
  Hands hands(game.scene, skill);
  if (!hands.AwaitBattle()) return {.faults = {"No battle came about"}};
  const double start = Clock::Now();
  hands.Battle();
  const StatPlayer& row = Hands::Me()->PointsController()->StatInfo();
  fortune.kills = row.kills;
  fortune.deaths = row.deaths;
  fortune.place = row.position;
  fortune.seconds = static_cast<float>(Clock::Now() - start);
  return fortune;
}

Fortunes Play(GameModeType mode, const Rank& rank, Person person, int battles) {
  Fortunes fortunes(static_cast<std::size_t>(battles));
  PlayAll(battles, Processors(), [&](int number) {
    Fortune& fortune = fortunes[static_cast<std::size_t>(number)];
    std::vector<std::string> words{std::string(EnumName(mode))};
    for (const int word : {rank.level, rank.gun, int(person), number}) words.push_back(std::to_string(word));
    if (!PlayElsewhere(words, fortune)) fortune.faults = {"Number " + words.back() + " failed"};
  });
  return fortunes;
}

void Tell(const char* who, const Fortunes& battles) {
  const auto mean = [&](auto value) { return Mean(battles, [=](const Fortune& one) { return double(one.*value); }); };
  const double deaths = mean(&Fortune::deaths);
  std::printf("  %-16s place %.1f, %4.1f kills, %4.1f deaths, one each %3.0f s\n", who, mean(&Fortune::place),
              mean(&Fortune::kills), deaths, mean(&Fortune::seconds) / std::max(deaths, 0.1));
  std::fflush(stdout);
}

// Prints the faults, and returns their number.
int CountFaults(Person person, const Fortunes& battles) {
  std::vector<std::string> faults;
  for (const auto& limit : Limits)
    if (limit.person == person && IsMissing(battles, limit.spare)) faults.emplace_back(limit.what);
  for (const Fortune& battle : battles) faults.insert(faults.end(), battle.faults.begin(), battle.faults.end());
  for (const std::string& fault : faults) std::printf("    %s <--\n", fault.c_str());
  return static_cast<int>(faults.size());
}

int PlayLevel(GameModeType mode, const Rank& rank, int battles) {
  int faults = 0;
  std::printf("\n%s at level %d\n", std::string(EnumName(mode)).c_str(), rank.level);
  for (const Person person : {Poor, Average, Good}) {
    const Fortunes fortunes = Play(mode, rank, person, battles);
    Tell(People[person].name, fortunes);
    faults += CountFaults(person, fortunes);
  }
  return faults;
}

// Against the same opponents somebody should do better with each bought gun than with the first one. The gain is less
// than a place in the result, so it takes twice as many battles to see.
int CompareGuns(const std::vector<GameModeType>& modes, int battles) {
  constexpr int First = 1, Bought[] = {7, 10};
  const auto play = [&](int gun) {
    Fortunes all;
    for (const GameModeType mode : modes)
      std::ranges::move(Play(mode, {10, gun}, Average, 2 * battles), std::back_inserter(all));
    Tell(("with gun " + std::to_string(gun)).c_str(), all);
    return Mean(all, [](const Fortune& battle) { return double(battle.place); });
  };
  std::puts("\nSomebody average at level 10");
  const double first = play(First);
  int faults = 0;
  for (const int gun : Bought) {
    if (play(gun) < first) continue;
    std::puts("    doesn't pay <--");
    ++faults;
  }
  return faults;
}

}  // namespace

int main(int count, char** words) {
  const auto number = [&](int word) { return std::atoi(words[word]); };
  if (count == 6) {  // started by Play, for a single battle
    const Skill& skill = People[number(4)].skill;
    std::puts(WriteJson(PlayOne(*EnumValue<GameModeType>(words[1]), {number(2), number(3)}, skill, number(5))).c_str());
    return 0;
  }
  const int battles = count > 1 ? std::max(number(1), 2) : 16;
  std::vector<GameModeType> modes{GameModeType::Deathmatch, GameModeType::TeamDeathmatch};
  if (count > 2) modes = {EnumValue<GameModeType>(words[2]).value()};
  int faults = 0;
  for (const GameModeType mode : modes)
    for (const Rank& rank : Ranks) faults += PlayLevel(mode, rank, battles);
  faults += CompareGuns(modes, battles);
  std::puts(faults == 0 ? "\nEverybody has a chance" : "\nIt is no fun for somebody");
  return faults == 0 ? 0 : 1;
}
