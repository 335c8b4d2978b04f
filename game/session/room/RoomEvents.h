#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class LobbyPlayerController;

struct LobbyPlayerInstantiated {             // one stands in the lobby's room
  const Ref<LobbyPlayerController>& player;  // one's own
};

}  // namespace game
