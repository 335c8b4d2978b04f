#include "game/meta/RemoteGameConfig.h"

#include <algorithm>

#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/Request.h"
#include "game/meta/weapons/WeaponStats.h"

namespace game {

static const PushedAndKept<RemoteGameConfig> registered{"cfg"};

bool RemoteGameConfig::Settle(const std::string& json) {
  if (weapons.empty() || tiers.size() < 2) {
    CinderLog::LogError("The server's configuration has {0} weapons and {1} levels", weapons.size(), tiers.size());
    return false;
  }
  std::ranges::stable_sort(tiers, {}, &RemoteTierConfig::id);
  constexpr int LastPlace = 100;  // highest column and row of the grid that shows the weapons
  for (RemoteWeaponProgressConfig& node : weaponProgress) {
    node.position = std::clamp(node.position, 0, LastPlace);
    node.position_y = std::clamp(node.position_y, 0, LastPlace);
  }
  CinderLog::LogWarning("[RemoteGameConfig] - Updated. Weapon cnt: {0}, raw: {1}", weapons.size(), json);
  return true;
}

void RemoteGameConfig::TryFetch() const {
  CinderLog::LogWarning("[RemoteGameConfig] - Trying to fetch config from server");
  ClientServerController::Request().Command(ClientServerCommands::admin_reload);
}

const std::vector<RemoteCharacterSkin>& RemoteGameConfig::Skins(BodyPart part) const {
  return part == BodyPart::Body ? skin_body : part == BodyPart::Head ? skin_head : skin_items;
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
