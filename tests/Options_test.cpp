// What ./play does when it isn't told.
#include "app/Options.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// As the README says: whoever plays begins as somebody new, a run by itself in the lobby.
TEST(Options, ChooseTheAccount) {
  const std::pair<std::vector<const char*>, std::string> cases[] = {
      {{}, "new"},
      {{"--server", "http://ann:8080"}, "new"},
      {{"--headless"}, "player"},
      {{"--until", "reward"}, "player"},
      {{"--mode", "TeamDeathmatch"}, "player"},
      {{"--mode", "TeamDeathmatch", "--account", "veteran"}, "veteran"},
  };
  for (const auto& [words, account] : cases) {
    std::vector<char*> arguments;
    for (const char* word : words) arguments.push_back(const_cast<char*>(word));
    const std::optional<Options> options = ReadOptions(arguments);
    EXPECT_EQ(options ? options->account : "", account) << testing::PrintToString(words);
  }
}

}  // namespace
