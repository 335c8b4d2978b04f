#pragma once
#include <string>
#include <vector>
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

struct CS_AbilityParams {  // what each number means depends on the ability
  int id = 0;
  float cast_time = 0, value_0 = 0, value_1 = 0, time_tick = 0, time_active = 0;
  int per_tick_value = 0;
  float radius_active = 0, radius_active_max = 0;
  int points_to_use = 0;
  float points_per_second = 0, points_per_kill_percent = 0, points_per_full_health_dmg = 0, time_before_active = 0;
  int damage = 0;
};

struct CS_Ability {
  int id = 0;
  std::string sid, icon;
  int level = 0;
  CS_AbilityParams param;

  static void Fields(auto&& field) {
    using T = CS_Ability;
    field(Names<&T::id, &T::sid, &T::icon, &T::level>);
    field("params", &T::param);
  }
};

struct AbilityList {  // the push "ability"
  std::vector<CS_Ability> Models;
  static void Fields(auto&& field) { field("ab", &AbilityList::Models); }
};

}  // namespace game
