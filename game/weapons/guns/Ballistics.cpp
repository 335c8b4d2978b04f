#include "game/weapons/guns/Ballistics.h"

#include "engine/core/Random.h"
#include "game/data/weapons/ServerWeaponContainer.h"

namespace game {

int DamageAt(float distance, const ServerWeaponContainer& weapon) {
  const float full = static_cast<float>(weapon.Damage()), least = weapon.MinPercDamageMaxDistance();
  if (distance <= weapon.EffectiveDistance()) return weapon.Damage();
  const float near = InverseLerp(weapon.MaxDistance(), weapon.EffectiveDistance(), distance);
  return ToInt((least + (1 - least) * near) * full);
}

int HeadDamage(int damage, const ServerWeaponContainer& weapon) {
  return RoundHalfEven(static_cast<float>(damage) * (1 + weapon.HeadshotBonus()));
}

Ray Scattered(const Ray& ray, float degrees) {
  Random& random = Random::Shared();
  const float off = random.Between(0, degrees), around = random.Between(-180, 180);
  const Quat aside = LookRotation(ray.direction) * AngleAxis(around, {0, 0, 1}) * AngleAxis(off, {0, 1, 0});
  return {ray.origin, aside * Vec3(0, 0, 1)};
}

}  // namespace game
