#pragma once
#include "game/foundation/Game.h"

namespace game {

// Lets a camera fly by two sticks, from where the player looks now. A button on its canvas leads back.
void FlyFreely();

}  // namespace game
