#pragma once
#include <algorithm>
#include <atomic>
#include <string>
#include <thread>
#include <vector>

#include "backend/testing/Process.h"
#include "engine/assets/Record.h"

namespace game {

inline int Processors() { return std::max(static_cast<int>(std::thread::hardware_concurrency()), 1); }

// For benchmarks: runs this program again with `words`, to play a single battle, so that no battle leaves anything
// to the next. False: it didn't print its record.
[[nodiscard]] bool PlayElsewhere(std::vector<std::string> words, auto& record) {
  constexpr double Patience = 900;
  words.insert(words.begin(), "/proc/self/exe");
  backend::Process process(std::move(words));
  return engine::ReadJson(process.Hear("{", Patience), record);
}

// Calls `play` for each number below `count`, with at most `processes` calls under way.
void PlayAll(int count, int processes, auto&& play) {
  std::atomic<int> next = 0;
  std::vector<std::jthread> workers;
  for (int i = 0; i < processes; ++i) {
    workers.emplace_back([&] {
      for (int number = next++; number < count; number = next++) play(number);
    });
  }
}

}  // namespace game
