#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct ILobbyInputController {  // in the registry
  virtual ~ILobbyInputController() = default;
  virtual Vec2 GetMoveAccel() const = 0;     // the stick, length up to 1
  virtual Vec3 GetViewRotation() const = 0;  // how far the view turned in this frame: up, sideways
};

}  // namespace game
