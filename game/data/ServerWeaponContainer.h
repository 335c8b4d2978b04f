#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "game/meta/RemoteGameConfig.h"

namespace game {

struct RecoilSettings {
  float RecoilTime = 0, RecoverTime = 0;                        // seconds
  Vec2 MaxAngle{0}, MinAngleStep{0}, MaxAngleStep{0}, Sens{0};  // degrees
  float DownsightCoef = 0;
  void ApplyConfig(const RemoteWeaponConfig&);
};

struct SpreadSettings {  // degrees
  bool showCrosshair = true;
  float startingValue = 0, step = 0, cooldown = 0, maxValue = 0, moveModifier = 0, fallModifier = 0;
  float startingValueDownsights = 0, stepDownsights = 0, maxValueDownsights = 0;
  void ApplyConfig(const RemoteWeaponConfig&);

  static void Fields(auto&& field) {
    using T = SpreadSettings;
    field(Names<&T::showCrosshair, &T::startingValue, &T::step, &T::cooldown, &T::maxValue, &T::moveModifier,
                &T::fallModifier, &T::startingValueDownsights, &T::stepDownsights, &T::maxValueDownsights>);
  }
};

// One weapon as the server wants it: a plain value. An empty one has zeros and empty texts.
class ServerWeaponContainer {
 public:
  void ApplyConfig(const RemoteWeaponConfig&);
  std::string ToJSON() const;

  int Id() const;
  std::string ResourceName() const;  // key of its preset and models
  std::string Type() const;
  int Tier() const;  // player level that may buy it
  const CS_Coin& Price() const;

  int Damage() const;
  float HitSpeed() const;                  // seconds between shots
  float HeadshotBonus() const;             // 0.5: half as much again
  float MinPercDamageMaxDistance() const;  // share of damage left from MaxDistance on
  float EffectiveDistance() const;         // full damage up to here; metres
  float MaxDistance() const;
  int NumBulletsPerShoot() const;
  int Clip() const;
  int MaxAmmo() const;
  float RechargeRate() const;          // seconds of a reload
  float BackReloadModifer() const;     // factor on it while the weapon is on the back
  float DefaultSpeedModifier() const;  // factors on the player's speed
  float ShootSpeedModifier() const;
  float AimSpeedModifier() const;
  float ShootMoveCooldown() const;  // seconds

  const RecoilSettings& RecoilData() const;
  const SpreadSettings& SpreadData() const;
};

// All weapons of the server, in its order.
struct IWeaponServerConfigs {
  virtual ~IWeaponServerConfigs() = default;
  virtual const ServerWeaponContainer* Find(int id) const = 0;  // null: no such weapon
  virtual const ServerWeaponContainer* Find(std::string_view resourceName) const = 0;
  virtual const std::vector<ServerWeaponContainer>& All() const = 0;
};

}  // namespace game
