#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"
#include "game/player/life/DamageType.h"

namespace game {

// Health and armor of one life.
struct PlayerHealth {
  int hp = 1000, maxHp = 1000, armor = 500, maxArmor = 500;
  int desired = 1000;                               // the health that a running heal will reach
  float dmgPercentAid = 1, dmgPercentImmortal = 1;  // shares of damage that an aid kit and protection let through

  int Through(int damage) const { return ToInt(dmgPercentAid * float(damage) * dmgPercentImmortal); }
  void Take(int damage, DamageType type);  // takes damage that got through, from the armor first
  void Heal(int addedHp, int addedArmor);

 private:
  bool TakeArmor(int amount);
  void TakeHealth(int amount);
};

}  // namespace game
