#pragma once
#include <string_view>
#include <vector>

#include "game/data/weapons/WeaponSkinContainer.h"

namespace game {

// The paints that the player owns and the weapon can wear, in the order in which he got them. "Default" takes one off.
std::vector<SkinData> OwnedPaints(const WeaponSkinContainer& ofWeapon);
void WearPaint(int weaponId, std::string_view skinId);  // from now on, in whichever hand

}  // namespace game
