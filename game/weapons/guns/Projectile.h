#pragma once
#include <string_view>

#include "engine/physics/Physics.h"
#include "game/foundation/Game.h"
#include "game/weapons/IWeaponController.h"

namespace game {

// Throws a projectile out of a gun, for everybody to see. It flies to where `look` hits something, and deals the
// gun's damage to whomever it hits on the way. `speed` is in metres a second.
void ThrowFrom(const IWeaponController& gun, std::string_view prefabName, Vec3 start, const Ray& look, float speed);

}  // namespace game
