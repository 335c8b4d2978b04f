#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Commands of one line, like "fps 30" or "edit component Camera depth 5". "//" stands for a blank within a word.
// Answers go to the log.
struct DeveloperConsole {
  static void Command(std::string_view command);
  static std::vector<std::string> Examples();  // one of each command
};

}  // namespace game
