#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class LobbyPlayerController;

// What the lobby raises on the broadcaster.

struct LobbyPlayerInstantiated {
  const Ref<LobbyPlayerController>& player;  // one's own
};
struct EnableMainRenderer {  // off while a preview stands in front of the lobby
  const bool& on;
};

}  // namespace game
