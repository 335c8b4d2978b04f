#pragma once
#include <string_view>

#include "engine/physics/Physics.h"
#include "game/foundation/Game.h"
#include "game/weapons/IWeaponController.h"

namespace game {

// Throws one of these things out of a gun, for everybody to see, so that it comes down where that look meets something.
// Whom it runs into is hurt by that gun. Metres a second.
void ThrowFrom(const IWeaponController& gun, std::string_view prefabName, Vec3 start, const Ray& look, float speed);

}  // namespace game
