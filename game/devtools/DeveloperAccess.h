#pragma once
#include "game/foundation/Game.h"

namespace game {

// For accounts that the server calls administrators.
bool AreDeveloperToolsAllowed();

}  // namespace game
