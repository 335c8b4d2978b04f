#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct ILobbyInputController {  // found by FindController
  virtual ~ILobbyInputController() = default;
  virtual Vec2 GetMoveAccel() const = 0;     // the stick, length up to 1
  virtual Vec3 GetViewRotation() const = 0;  // how far a finger moved in this frame, as pitch and yaw
};

}  // namespace game
