#pragma once
#include <string>
#include "engine/assets/Record.h"
#include "engine/core/Bytes.h"
#include "game/foundation/Game.h"

namespace game {

// The meta server's description of a bot, which clients pass on to each other.

struct BotConfigModel {  // distances in metres, chances in percent
  double vision_angle = 0, vision_distance = 0, dodge_distance_min = 0, dodge_distance_max = 0;
  int chance_dodge = 0;
  double dodge_stop_time = 0;
  int chance_counter_attack = 0, counter_attack_hp = 0;
  double attack_distance = 0;
  int chance_probability_hit = 0, chance_headshot = 0;
  void Serialize(ByteWriter&) const;  // 68 bytes
  static BotConfigModel Deserialize(ByteReader&);

  static void Fields(auto&& field) {
    using T = BotConfigModel;
    field(Names<&T::vision_angle, &T::vision_distance, &T::dodge_distance_min, &T::dodge_distance_max, &T::chance_dodge,
                &T::dodge_stop_time, &T::chance_counter_attack, &T::counter_attack_hp, &T::attack_distance,
                &T::chance_probability_hit, &T::chance_headshot>);
  }
};

struct CS_BotDynamicInfo {
  int level = 0, tier = 0, health = 0, armor = 0, melee_attack = 0, regeneration = 0;
  double battleEffectiveVisual = 1;
  int avatar = 0;
  void Serialize(ByteWriter&) const;  // 36 bytes
  static CS_BotDynamicInfo Deserialize(ByteReader&);
};

struct CS_BotSkinModel {
  std::string sh;       // head
  int st = 0;           // BodyType
  std::string sb, shm;  // body, helmet
};

}  // namespace game
