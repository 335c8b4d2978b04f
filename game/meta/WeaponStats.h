#pragma once
#include <vector>
#include "game/foundation/Game.h"

namespace game {

struct RemoteWeaponUpgradeConfig;

struct WeaponBaseValues {
  int Damage = 0, BulletsPerShot = 0;
  float HitSpeed = 0;  // seconds between shots
  float EffectiveDistacne = 0, SpreadMaxValue = 0;
  float DefaultSpreadModifer = 0, ShootSpreadModifer = 0, AimSpreadModifer = 0;  // factors on the player's speed
  int Clip = 0;
};

// What the weapon screens show: whole numbers, higher is better.
struct BaseStats {
  WeaponBaseValues values;
  int DPS() const;
  int EffectiveDistance() const;
  int Accuracy() const;
  int Mobility() const;
  int ClipSize() const;
  friend BaseStats operator+(const BaseStats&, const BaseStats&);
  friend BaseStats operator-(const BaseStats&, const BaseStats&);
};

struct WeaponStats : BaseStats {  // with its opened upgrades
  int Id = 0;
  BaseStats Default;  // without them
  std::vector<const RemoteWeaponUpgradeConfig*> CurrentUpgrades;
};

struct UpgradeStats : BaseStats {
  int Id = 0;
};  // what it adds

}  // namespace game
