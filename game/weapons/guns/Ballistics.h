#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;
class ServerWeaponContainer;

// Damage of a bullet, by the numbers of its weapon.
int DamageAt(float distance, const ServerWeaponContainer& weapon);
int HeadDamage(int damage, const ServerWeaponContainer& weapon);
// Domes let bullets of their own side through, and stop those of opponents.
bool IsDome(const SceneObject& root);
bool IsDomeOfOpponents(const SceneObject& root, const IGamePlayerController& shooter);
Ray Scattered(const Ray& ray, float degrees);  // turns the ray by chance, by at most `degrees`

}  // namespace game
