#pragma once
#include <string>

#include "game/data/IconContainers.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/weapons/WeaponProgress.h"

namespace game {

struct IGuiManager;

// What the player still needs to buy this step: "First, for 60 coins: Ranger, Damage 1", or "From level 3". Empty:
// nothing is missing.
std::string WhatIsMissing(const WeaponProgressNode&);

// Tells the player why the server didn't sell a weapon or an upgrade.
void ShowPurchaseError(IGuiManager&, const CS_ServerError&, const ResourceIconContainer&);

}  // namespace game
