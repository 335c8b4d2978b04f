#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace engine {
class Text;
}

namespace game {

// What a text's words cover of its rectangle, on the canvas. Labels that follow things make room for each other by it.
Bounds AreaOfWords(const Text&);

}  // namespace game
