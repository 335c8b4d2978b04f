#pragma once
#include <vector>

#include "game/meta/RemoteGameConfig.h"

namespace game {

struct WeaponBaseValues {
  int Damage = 0, BulletsPerShot = 0;
  float HitSpeed = 0;  // seconds between shots
  float EffectiveDistacne = 0, SpreadMaxValue = 0;
  // Despite their names, factors on the player's speed
  float DefaultSpreadModifer = 0, ShootSpreadModifer = 0, AimSpreadModifer = 0;
  int Clip = 0;
};

// What the weapon screens show: whole numbers, higher is better.
struct BaseStats {
  WeaponBaseValues values;
  int DPS() const;
  int EffectiveDistance() const;
  int Accuracy() const;
  int Mobility() const;  // percent of the player's speed
  int ClipSize() const { return values.Clip; }
  friend BaseStats operator+(const BaseStats&, const BaseStats&);
  friend BaseStats operator-(const BaseStats&, const BaseStats&);
};

struct WeaponStats : BaseStats {  // a weapon with its opened upgrades
  int Id = 0;
  BaseStats Default;                                       // the weapon without its upgrades
  std::vector<RemoteWeaponUpgradeConfig> CurrentUpgrades;  // an upgrade unknown to the server has only its id
};

struct UpgradeStats : BaseStats {  // what the upgrade adds
  int Id = 0;
};

}  // namespace game
