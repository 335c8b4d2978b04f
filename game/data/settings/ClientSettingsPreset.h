#pragma once
#include <string>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// What designers set. "Settings/ClientSettingsPreset".
struct ClientSettingsPreset : Asset {
  std::string layout;                     // where the buttons of the battle stand for who hasn't moved them, as JSON
  std::string supportURL, fbtURL, vkURL;  // pages that the settings screen opens

  static void Fields(auto&& field) {
    using T = ClientSettingsPreset;
    field(Names<&T::layout, &T::supportURL, &T::fbtURL, &T::vkURL>);
  }
};

}  // namespace game
