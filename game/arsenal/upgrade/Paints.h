#pragma once
#include <string_view>
#include <vector>

#include "game/data/weapons/WeaponSkinContainer.h"

namespace game {

// The paints that the player owns and the weapon can wear, in the order in which they came. One is "Default",
// which takes the paint off.
std::vector<SkinData> OwnedPaints(const WeaponSkinContainer& ofWeapon);
void WearPaint(int weaponId, std::string_view skinId);  // asks the server to change the weapon's paint

}  // namespace game
