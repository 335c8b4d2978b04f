#pragma once
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;

// A part of the battle's screen. It learns once whom it is about, and listens by itself from then on.
struct IBattleWidget {
  virtual ~IBattleWidget() = default;
  virtual void Init(IGamePlayerController& localPlayer) = 0;  // who has all its components
};

}  // namespace game
