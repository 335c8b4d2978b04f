#include "game/player/life/PlayerHealth.h"

#include <algorithm>

namespace game {

void PlayerHealth::Take(int damage, DamageType type) {
  if (damage <= 0) return;
  if (type == DamageType::EffectHealthOnly) return TakeHealth(damage);
  if (!TakeArmor(damage) && type != DamageType::EffectArmorOnly) TakeHealth(damage);
}

// Damage that is too much for the armor goes through to the health. False: there is no armor.
bool PlayerHealth::TakeArmor(int amount) {
  if (armor <= 0) return false;
  TakeHealth(std::max(amount - armor, 0));
  armor = std::max(armor - amount, 0);
  return true;
}

void PlayerHealth::TakeHealth(int amount) {
  if (hp <= 0) return;
  hp = std::max(hp - amount, 0);
  desired = std::max(desired - amount, 0);
}

void PlayerHealth::Heal(int addedHp, int addedArmor) {
  hp = std::min(hp + addedHp, maxHp);
  armor = std::min(armor + addedArmor, maxArmor);
}

}  // namespace game
