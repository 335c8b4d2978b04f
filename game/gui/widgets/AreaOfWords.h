#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace engine {
class Text;
}

namespace game {

// The area of the canvas that a text's words cover. Labels that follow things use it to keep off each other.
Bounds AreaOfWords(const Text&);

}  // namespace game
