// ./bench battle [MODE] [BATTLES [PROCESSES]]: plays whole battles of bots alone, as fast as they go. Tells for each
// mode whether it is fair and quick, and whether bots behave as people do. Which side wins more often shows only after
// 400 battles.
// ./bench battle MODE film [NUMBER]: saves what a spectator sees of one battle.
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "tests/Elsewhere.h"
#include "tests/battles/BattleTable.h"
#include "tests/battles/BotBattle.h"

namespace {

using namespace game;

BattleRecord Play(const std::string& what, GameModeType mode, int number) {
  const std::string word = std::to_string(number);
  BattleRecord record;
  if (!PlayElsewhere({std::string(EnumName(mode)), what, word}, record)) record.faults = {"number " + word + " failed"};
  return record;
}

// The number of the battle with the slowest frame.
int Slowest(const std::vector<BattleRecord>& records) {
  const auto slowest = std::ranges::max_element(records, {}, [](const BattleRecord& battle) {
    return battle.slowFrames.empty() ? 0 : battle.slowFrames.front().milliseconds;
  });
  return static_cast<int>(slowest - records.begin());
}

int Compare(const std::vector<GameModeType>& modes, int battles, int processes) {
  BattleTable table;
  std::vector<BattleRecord> all;
  for (const GameModeType mode : modes) {
    std::vector<BattleRecord> records(static_cast<std::size_t>(battles));
    PlayAll(battles, processes, [&](int i) { records[static_cast<std::size_t>(i)] = Play("one", mode, i); });
    table.Print(EnumName(mode), records);
    const int slowest = Slowest(records);
    table.PrintCost(Play("cost", mode, 0).botsFrame, records[static_cast<std::size_t>(slowest)],
                    Play("one", mode, slowest));
    std::fflush(stdout);
    all.insert(all.end(), records.begin(), records.end());
  }
  table.PrintGuns(all);
  return table.Missed() > 0;
}

int PlayOne(const std::string& what, GameModeType mode, int number) {
  BotBattle battle(mode, number);
  if (what == "film") return battle.Film() ? 0 : 1;
  if (!battle.Start()) {
    std::printf("No battle came about\n%s", battle.Log().c_str());
    return 1;
  }
  const BattleRecord record = what == "cost" ? BattleRecord{.botsFrame = battle.CostOfSix()} : battle.Play();
  std::puts(WriteJson(record).c_str());
  return 0;
}

}  // namespace

constexpr int Enough = 60;  // battles of each mode, to compare guns

int main(int count, char** words) {
  std::vector<GameModeType> modes = BattleModes();
  std::vector<int> numbers;
  std::string what;
  for (int i = 1; i < count; ++i) {
    if (std::isdigit(static_cast<unsigned char>(*words[i]))) {
      numbers.push_back(std::atoi(words[i]));
    } else if (const auto mode = EnumValue<GameModeType>(words[i])) {
      modes = {*mode};
    } else {
      what = words[i];
    }
  }
  if (!what.empty()) return PlayOne(what, modes.front(), numbers.empty() ? 0 : numbers.front());
  return Compare(modes, numbers.empty() ? Enough : std::max(numbers[0], 1),
                 numbers.size() > 1 ? numbers[1] : Processors());
}
