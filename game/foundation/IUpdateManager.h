#pragma once
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// The game's heartbeat. Runs ahead of all other components; listeners are called in the order of listening.
struct IUpdateManager {
  virtual ~IUpdateManager() = default;
  Event<> UpdateEvt;       // each frame: UpdateNonBeh
  Event<> FixedUpdateEvt;  // each physics step
  Event<> LateUpdateEvt;   // after all per-frame work: LateUpdateNonBeh
};

struct UpdateManager {
  static IUpdateManager& Instance();
};

}  // namespace game
