#pragma once
#include "game/foundation/Game.h"

namespace game {

struct EnableMainRenderer {  // off while a preview stands in front of the lobby
  const bool& on;
};

}  // namespace game
