#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <iterator>
#include <optional>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "engine/core/Files.h"

namespace engine {

// Compares something with a file of the repository. `compare` gets that file's bytes, and fails the test where
// something differs. Then, or if there is no such file yet, `write` gives the new bytes, which are kept in build/now/.
// From there tools/renew puts them into the repository. The test's next run deletes them.
inline void ExpectStored(const std::filesystem::path& file, const std::function<std::string()>& write,
                         const std::function<void(const std::string& before)>& compare) {
  const auto failures = [] {
    return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
  };
  const std::filesystem::path renewed = "build/now" / file;
  std::filesystem::remove(renewed);
  const int failuresBefore = failures();
  const std::optional<std::string> stored = ReadFile(file);
  if (stored) compare(*stored);
  if (stored && failures() == failuresBefore) return;
  WriteFile(renewed, write());
  ADD_FAILURE() << file.string() << (stored ? " isn't as before" : " is missing") << ": see " << renewed.string()
                << ". If it is meant to be so: tools/renew";
}

// Compares two stories, and tells only the lines that differ. A story has a deed on each line, and below it, indented,
// what comes of it.
inline void ExpectSameStory(const std::string& before, const std::string& now) {
  const auto read = [](const std::string& story) {
    std::multiset<std::string> lines;
    std::istringstream all(story);
    for (std::string deed, line; std::getline(all, line);) {
      if (!line.starts_with(' ')) deed = line + ":";
      lines.insert(line.starts_with(' ') ? deed + line : line);
    }
    return lines;
  };
  const std::multiset<std::string> was = read(before), is = read(now);
  std::string changes;
  const auto add = [&changes](const char* how, const auto& some, const auto& others) {
    std::vector<std::string> only;
    std::ranges::set_difference(some, others, std::back_inserter(only));
    for (const std::string& line : only) changes += how + line + "\n";
  };
  add("no longer: ", was, is);
  add("new: ", is, was);
  if (before != now) ADD_FAILURE() << (changes.empty() ? "the same in another order" : changes);
}

}  // namespace engine
