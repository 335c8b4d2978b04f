#include "game/meta/RemoteGameConfig.h"

#include <algorithm>

#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/PushReader.h"
#include "game/meta/server/Request.h"
#include "game/meta/weapons/WeaponStats.h"

namespace game {

bool RemoteGameConfig::Restore(const std::string& json) {
  const bool isFirst = weapons.empty();
  if (!(isFirst ? ReadPush(json, *this, {"weapons"}) : ReadJson(json, *this))) return false;
  std::ranges::stable_sort(tiers, {}, &RemoteTierConfig::id);
  CinderLog::LogWarning("[RemoteGameConfig] - Updated. Weapon cnt: {0}, raw: {1}", weapons.size(), json);
  Restored.Raise();
  return true;
}

void RemoteGameConfig::TryFetch() const {
  CinderLog::LogWarning("[RemoteGameConfig] - Trying to fetch config from server");
  ClientServerController::Request().Command(ClientServerCommands::admin_reload);
}

WeaponBaseValues RemoteWeaponConfig::BaseValues() const {
  return {
      .Damage = damage,
      .BulletsPerShot = num_bullets_per_shot,
      .HitSpeed = hit_speed,
      .EffectiveDistacne = effective_distance,
      .SpreadMaxValue = spread_max_value,
      .DefaultSpreadModifer = default_speed_modifier,
      .ShootSpreadModifer = shoot_speed_modifier,
      .AimSpreadModifer = aim_speed_modifier,
      .Clip = clip,
  };
}

}  // namespace game
