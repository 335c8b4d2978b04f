#pragma once
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/TheGame.h"
#include "game/meta/RemoteGameConfig.h"

namespace game {

struct RecoilSettings {
  float RecoilTime = 0, RecoverTime = 0;               // seconds
  Vec2 MaxAngle{0}, MinAngleStep{0}, MaxAngleStep{0};  // degrees
  Vec2 Sens{0};                                        // factor on the player's own turning while the view comes back
  float DownsightCoef = 0;
  void ApplyConfig(const RemoteWeaponConfig&);
};

struct SpreadSettings {  // degrees; cooldown: seconds until the spread of one shot is gone
  bool showCrosshair = true;
  float startingValue = 0, step = 0, cooldown = 0, maxValue = 0, moveModifier = 0, fallModifier = 0;
  float startingValueDownsights = 0, stepDownsights = 0, maxValueDownsights = 0;
  void ApplyConfig(const RemoteWeaponConfig&);
};

// One weapon as the server wants it: a plain value. An empty one has zeros and empty texts.
class ServerWeaponContainer {
 public:
  void ApplyConfig(const RemoteWeaponConfig&);
  std::string ToJSON() const;

  int Id() const { return m_config.id; }
  const std::string& ResourceName() const { return m_config.sid; }  // key of its preset and models
  const std::string& Type() const { return m_config.w_type; }
  int Tier() const { return m_config.tier; }  // lowest player level that may buy the weapon
  const CS_Coin& Price() const { return m_config.price; }

  int Damage() const { return m_config.damage; }
  float HitSpeed() const { return m_config.hit_speed; }            // seconds between shots
  float HeadshotBonus() const { return m_config.headshot_bonus; }  // 0.5: 50 % more damage
  // Share of damage left from MaxDistance on.
  float MinPercDamageMaxDistance() const { return m_config.min_perc_damage_max_distance; }
  float EffectiveDistance() const { return m_config.effective_distance; }  // full damage up to here; metres
  float MaxDistance() const { return m_config.max_distance; }
  int NumBulletsPerShoot() const { return m_config.num_bullets_per_shot; }
  int Clip() const { return m_config.clip; }
  int MaxAmmo() const { return m_config.max_ammo; }
  float RechargeRate() const { return m_config.recharge_rate; }  // seconds of a reload
  // Factor on the time of a reload while the weapon is on the player's back.
  float BackReloadModifer() const { return m_config.back_reload_modifier; }
  // Factors on the player's speed.
  float DefaultSpeedModifier() const { return m_config.default_speed_modifier; }
  float ShootSpeedModifier() const { return m_config.shoot_speed_modifier; }
  float AimSpeedModifier() const { return m_config.aim_speed_modifier; }

  const RecoilSettings& RecoilData() const { return m_recoil; }
  const SpreadSettings& SpreadData() const { return m_spread; }

 private:
  RemoteWeaponConfig m_config;
  RecoilSettings m_recoil;
  SpreadSettings m_spread;
};

// All weapons that the server has ever named, in that order. A weapon that it no longer names stays as it was.
struct IWeaponServerConfigs {
  virtual ~IWeaponServerConfigs() = default;
  // Null: no such weapon. The results stay valid as long as the service, and get the server's later changes.
  virtual const ServerWeaponContainer* Find(int id) const = 0;
  virtual const ServerWeaponContainer* Find(std::string_view resourceName) const = 0;
  virtual const std::deque<ServerWeaponContainer>& All() const = 0;
};
inline IWeaponServerConfigs& WeaponConfigs() { return *TheGame::ioc().getClass<IWeaponServerConfigs>(); }

}  // namespace game
