#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class LobbyPlayerController;

struct LobbyPlayerInstantiated {  // this client's player has come into the lobby's room
  const Ref<LobbyPlayerController>& player;
};

}  // namespace game
