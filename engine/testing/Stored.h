#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "engine/core/Files.h"

namespace engine {

// For tests that compare what is with a file of the repository. `compare` gets that file's bytes, and fails where something
// differs; `write` tells what the file would be now. Then build/now/ has it, until tools/renew puts it in the old one's
// place or a later run finds no difference.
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

}  // namespace engine
