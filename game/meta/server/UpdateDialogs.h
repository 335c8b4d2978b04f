#pragma once
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// There is a newer version of the game. Yes opens the store.
void OfferUpdate(Delegate<> onNo);
void DemandUpdate();

}  // namespace game
