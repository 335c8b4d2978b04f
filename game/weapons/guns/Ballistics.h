#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;
class ServerWeaponContainer;

// What the numbers of a weapon mean for a bullet.
int DamageAt(float distance, const ServerWeaponContainer& weapon);
int HeadDamage(int damage, const ServerWeaponContainer& weapon);
// Domes let out what their own side fires, and stop what its opponents do.
bool IsDome(const SceneObject& root);
bool IsDomeOfOpponents(const SceneObject& root, const IGamePlayerController& shooter);
Ray Scattered(const Ray& ray, float degrees);  // at most so far off, by chance

}  // namespace game
