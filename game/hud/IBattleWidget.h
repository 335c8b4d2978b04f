#pragma once
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;

// A part of the battle's screen. It is told once which player it is about, and listens to that player from then on.
struct IBattleWidget {
  virtual ~IBattleWidget() = default;
  virtual void Init(IGamePlayerController& localPlayer) = 0;  // the player has all its components by now
};

}  // namespace game
