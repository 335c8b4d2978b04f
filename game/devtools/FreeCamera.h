#pragma once
#include "game/foundation/Game.h"

namespace game {

// From where one looks now. Its own canvas leads back.
void FlyFreely();

}  // namespace game
