#pragma once
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace game {

// What the game's pointer module tells components besides the engine's pointer events.
struct IClickOutsideHandler {
  virtual void OnClickOutside(PointerEvent&) = 0;  // a later click went to another thing of the scene
};
struct ITouchEndHandler {
  virtual void OnTouchEnd() = 0;  // no button is held any more, wherever the pointer is
};

}  // namespace game
