#pragma once
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Keys of the texts that many screens share.
struct GlobalLocaleKeys {
  static constexpr std::string_view Close_button = "close_button", Go_home = "go_home", Goto_button = "goto_button";
  static constexpr std::string_view OkButton = "ok_button", YesButton = "yes_button", NoButton = "no_button";
  static constexpr std::string_view ContinueButton = "continue_button", CancelButton = "cancel_button";
};

}  // namespace game
