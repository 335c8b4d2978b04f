#pragma once
#include "game/foundation/Game.h"

namespace game {

// True for accounts that the server calls administrators.
bool AreDeveloperToolsAllowed();

}  // namespace game
