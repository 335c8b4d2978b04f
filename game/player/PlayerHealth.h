#pragma once
#include "engine/core/Math.h"
#include "game/player/DamageType.h"

namespace game {

// Health and armor of one life.
struct PlayerHealth {
  int hp = 1000, maxHp = 1000, armor = 500, maxArmor = 500, desired = 1000;
  float aid = 1, immortal = 1;  // shares of damage that get through
  int Through(int damage) const { return ToInt(aid * float(damage) * immortal); }
  void Take(int damage, DamageType);
  void Heal(int amount);

 private:
  bool TakeArmor(int amount);
  void TakeHealth(int amount);
};

}  // namespace game
