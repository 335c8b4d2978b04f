#pragma once
#include <string>

#include "game/data/IconContainers.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/weapons/WeaponProgress.h"

namespace game {

struct IGuiManager;

// What the player must buy before he can pay for this: "First, for 60 coins: Ranger, Damage 1". Empty: nothing.
std::string WhatIsMissing(const WeaponProgressNode&);

// Tells the player why the server didn't sell a weapon or an upgrade.
void ShowPurchaseError(IGuiManager&, const CS_ServerError&, const ResourceIconContainer&);

}  // namespace game
