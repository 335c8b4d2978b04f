#pragma once
#include <string>

#include "game/foundation/Game.h"

namespace game {

// Applies what the meta server pushes: to the profile, or as an event for whoever listens.
struct ServerHandlers {
  static void OnEvent(const std::string& eventName, const std::string& json);
};

}  // namespace game
