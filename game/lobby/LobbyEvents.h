#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class LobbyPlayerController;

// What the lobby raises on the event bus.

struct LobbyEntered {
  const Ref<LobbyPlayerController>& player;  // one's own
};
struct LobbyCovered {  // by a preview in front of it, or no longer
  const bool& isCovered;
};

}  // namespace game
