#pragma once
#include <algorithm>
#include <string>
#include <vector>
#include "game/meta/PlayerAppearance.h"
#include "game/meta/WireRecords.h"

namespace game {

struct WeaponBaseValues;

// One weapon, in the server's words. Distances are metres, times and hit_speed seconds; spread and recoil are degrees,
// and so are move_modifier and fall_modifier. The other modifiers are factors.
struct RemoteWeaponConfig {
  int id = 0;
  std::string sid;  // name of its preset and models
  int tier = 0;
  std::string w_type;
  int damage = 0;
  float hit_speed = 0, headshot_bonus = 0, min_perc_damage_max_distance = 0;
  float effective_distance = 0, max_distance = 0, max_distance_spread_penalty = 0;
  int num_bullets_per_shot = 0;
  CS_Coin price;
  bool is_unlocked_by_default = false;
  int clip = 0, max_ammo = 0;
  float recharge_rate = 0, default_speed_modifier = 0, shoot_speed_modifier = 0, aim_speed_modifier = 0;
  float shoot_move_colldown = 0;
  bool show_crosshair = false;
  float spread_starting_value = 0, spread_step = 0, spread_cooldown = 0, spread_max_value = 0;
  float move_modifier = 0, fall_modifier = 0;
  float spread_starting_value_downsights = 0, spread_step_downsights = 0, spread_max_value_downsights = 0;
  float recoil_time = 0, recoil_recover_time = 0, recoil_max_angle_x = 0, recoil_max_angle_y = 0;
  float recoil_min_angle_step_x = 0, recoil_min_angle_step_y = 0, recoil_max_angle_step_x = 0,
        recoil_max_angle_step_y = 0;
  float recoil_sens_x = 0, recoil_sens_y = 0, recoil_downsight_coeff = 0;
  float back_reload_modifier = 0;
  WeaponBaseValues BaseValues() const;

  static void Fields(auto&& field) {
    using T = RemoteWeaponConfig;
    field(Names<&T::id, &T::sid, &T::tier, &T::w_type, &T::damage, &T::hit_speed, &T::headshot_bonus,
                &T::min_perc_damage_max_distance, &T::effective_distance, &T::max_distance,
                &T::max_distance_spread_penalty, &T::num_bullets_per_shot, &T::price, &T::is_unlocked_by_default,
                &T::clip, &T::max_ammo, &T::recharge_rate, &T::default_speed_modifier, &T::shoot_speed_modifier,
                &T::aim_speed_modifier, &T::shoot_move_colldown, &T::show_crosshair, &T::spread_starting_value,
                &T::spread_step, &T::spread_cooldown, &T::spread_max_value, &T::move_modifier, &T::fall_modifier,
                &T::spread_starting_value_downsights, &T::spread_step_downsights, &T::spread_max_value_downsights,
                &T::recoil_time, &T::recoil_recover_time, &T::recoil_max_angle_x, &T::recoil_max_angle_y,
                &T::recoil_min_angle_step_x, &T::recoil_min_angle_step_y, &T::recoil_max_angle_step_x,
                &T::recoil_max_angle_step_y, &T::recoil_sens_x, &T::recoil_sens_y, &T::recoil_downsight_coeff,
                &T::back_reload_modifier>);
  }
};

using RemoteWeaponUpgradeConfig = RemoteWeaponConfig;  // what an upgrade adds to a weapon's numbers

// One node of the graph along which weapons are opened and upgraded. Number 0 is its root.
struct RemoteWeaponProgressConfig {
  int id = 0, start = 0;
  std::vector<int> start_a;                                                  // ids of the parent nodes
  int position = 0, position_y = 0;                                          // column and row
  int level = 0, tier = 0, weapon_owner = 0, upgrade_id = 0, weapon_id = 0;  // upgrade_id or weapon_id: what it opens
  std::string icon, border;
  CS_Coin price;
};

struct RemoteTierConfig {                  // one player level
  int id = 0, exp = 0, battle_bucket = 0;  // battle_bucket: its division
  int mode_reward_soft = 0, health = 0, armor = 0, melee_attack = 0, regeneration = 0, req_weapon = 0;
  float soft_reward_effective = 0;
};

// A profile lists the owned skins by `id`; designers' data names skins by `sid`.
struct RemoteSkinConfig {  // a weapon's skin
  int id = 0;
  std::string sid;
  int rang = 0;
};
struct RemoteCharacterSkin {  // a body, head, helmet or avatar
  int id = 0;
  std::string sid;
  int gt = 0;  // BodyType that wears it
};

// The economy and the balance: the push "cfg". Refilled in place: keep a reference to it, and no copy.
struct RemoteGameConfig {
  int userNameMaxLength = 24;
  std::vector<RemoteWeaponConfig> weapons;
  std::vector<RemoteWeaponProgressConfig> weaponProgress;
  std::vector<RemoteWeaponUpgradeConfig> weaponUpgrade;
  std::vector<RemoteTierConfig> tiers;  // number n - 1 is level n; at least two
  std::vector<RemoteSkinConfig> weaponSkin;
  std::vector<RemoteCharacterSkin> skin_body, skin_head, skin_items, skin_avatar;  // items: helmets

  bool Settle(const std::string& json);
  void TryFetch() const;  // asks the server for a new configuration
  const std::vector<RemoteCharacterSkin>& Skins(BodyPart) const;
};

}  // namespace game
