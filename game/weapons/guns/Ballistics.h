#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

class ServerWeaponContainer;

// What the numbers of a weapon mean for a bullet.
int DamageAt(float distance, const ServerWeaponContainer& weapon);
int HeadDamage(int damage, const ServerWeaponContainer& weapon);
Ray Scattered(const Ray& ray, float degrees);  // at most so far off, by chance

}  // namespace game
