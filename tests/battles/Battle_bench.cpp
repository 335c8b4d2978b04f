// Whole battles of bots alone, as fast as they go: ./bench battle [MODE] [BATTLES [PROCESSES]]. Tells for each mode whether
// it is fair and quick, and whether bots behave as people do; which side wins more often takes 400 battles to see.
// "./bench battle MODE film [NUMBER]" saves what a spectator sees of one.
#include <algorithm>
#include <atomic>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <thread>

#include "backend/testing/Process.h"
#include "tests/battles/BattleTable.h"
#include "tests/battles/BotBattle.h"

namespace {

using namespace game;

// Each in a process of its own, so that none leaves anything to the next.
BattleRecord PlayElsewhere(const std::string& what, GameModeType mode, int number) {
  constexpr double Patience = 900;
  const std::string words[] = {std::string(EnumName(mode)), std::to_string(number)};
  backend::Process process({std::filesystem::read_symlink("/proc/self/exe"), words[0], what, words[1]});
  BattleRecord record;
  if (!ReadJson(process.Hear("{", Patience), record)) record.faults = {"number " + words[1] + " failed"};
  return record;
}

std::vector<BattleRecord> PlayAll(GameModeType mode, int count, int processes) {
  std::vector<BattleRecord> records(static_cast<std::size_t>(count));
  std::atomic<int> next = 0;
  std::vector<std::jthread> workers;
  for (int i = 0; i < processes; ++i) {
    workers.emplace_back([&] {
      for (int number = next++; number < count; number = next++)
        records[static_cast<std::size_t>(number)] = PlayElsewhere("one", mode, number);
    });
  }
  workers.clear();
  return records;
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
    const std::vector<BattleRecord> records = PlayAll(mode, battles, processes);
    table.Print(EnumName(mode), records);
    const int slowest = Slowest(records);
    table.PrintCost(PlayElsewhere("cost", mode, 0).botsFrame, records[static_cast<std::size_t>(slowest)],
                    PlayElsewhere("one", mode, slowest));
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
  const int cores = std::max(static_cast<int>(std::thread::hardware_concurrency()), 1);
  return Compare(modes, numbers.empty() ? Enough : std::max(numbers[0], 1), numbers.size() > 1 ? numbers[1] : cores);
}
