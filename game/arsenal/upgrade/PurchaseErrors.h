#pragma once
#include "game/data/IconContainers.h"
#include "game/meta/server/ServerError.h"

namespace game {

struct IGuiManager;

// Tells the player why the server didn't sell a weapon or an upgrade.
void ShowPurchaseError(IGuiManager&, const CS_ServerError&, const ResourceIconContainer&);

}  // namespace game
