#pragma once
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// Ask the player to get a newer version of the game from the store; DemandUpdate leaves no choice.
void OfferUpdate(Delegate<> onNo);
void DemandUpdate();

}  // namespace game
