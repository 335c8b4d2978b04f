#include "game/weapons/guns/Ballistics.h"

#include "engine/core/Random.h"
#include "engine/net/NetObject.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/player/Claims.h"
#include "game/player/PlayerTags.h"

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

bool IsDome(const SceneObject& root) {
  return root.tag == PlayerTags::ENEMY_SHIELD || Layers::Name(root.layer) == "Shield";
}

// A dome whose owner has left counts as an opponent's.
bool IsDomeOfOpponents(const SceneObject& root, const IGamePlayerController& shooter) {
  if (!IsDome(root)) return false;
  const Ref<IGamePlayerController> owner = PlayerOf(root.Find<NetObject>()->Owner());
  return !owner || AreOpponents(*shooter.CurrentPlayerModel(), *owner->CurrentPlayerModel());
}

Ray Scattered(const Ray& ray, float degrees) {
  Random& random = Random::Shared();
  const float off = random.Between(0, degrees), around = random.Between(-180, 180);
  const Quat aside = LookRotation(ray.direction) * AngleAxis(around, {0, 0, 1}) * AngleAxis(off, {0, 1, 0});
  return {ray.origin, aside * Vec3(0, 0, 1)};
}

}  // namespace game
