#pragma once
#include <string_view>
#include <vector>

#include "game/data/weapons/WeaponSkinContainer.h"

namespace game {

// Those that the player has and the weapon can wear, in the order in which the player got them. "Default" takes paint off.
std::vector<SkinData> OwnedPaints(const WeaponSkinContainer& ofWeapon);
void WearPaint(int weaponId, std::string_view skinId);  // from now on, in every slot

}  // namespace game
