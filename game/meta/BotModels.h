#pragma once
#include <string>
#include "engine/assets/Record.h"
#include "engine/core/Bytes.h"
#include "game/foundation/Game.h"

namespace game {

// A bot as the meta server describes it, and clients pass it on.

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
    field("vision_angle", &T::vision_angle);
    field("vision_distance", &T::vision_distance);
    field("dodge_distance_min", &T::dodge_distance_min);
    field("dodge_distance_max", &T::dodge_distance_max);
    field("chance_dodge", &T::chance_dodge);
    field("dodge_stop_time", &T::dodge_stop_time);
    field("chance_counter_attack", &T::chance_counter_attack);
    field("counter_attack_hp", &T::counter_attack_hp);
    field("attack_distance", &T::attack_distance);
    field("chance_probability_hit", &T::chance_probability_hit);
    field("chance_headshot", &T::chance_headshot);
  }
};

struct CS_BotDynamicInfo {
  int level = 0, tier = 0, health = 0, armor = 0, melee_attack = 0, regeneration = 0;
  double battleEffectiveVisual = 1;
  int avatar = 0;
  void Serialize(ByteWriter&) const;  // 36 bytes
  static CS_BotDynamicInfo Deserialize(ByteReader&);

  static void Fields(auto&& field) {
    using T = CS_BotDynamicInfo;
    field("level", &T::level);
    field("tier", &T::tier);
    field("health", &T::health);
    field("armor", &T::armor);
    field("melee_attack", &T::melee_attack);
    field("regeneration", &T::regeneration);
    field("battleEffectiveVisual", &T::battleEffectiveVisual);
    field("avatar", &T::avatar);
  }
};

struct CS_BotSkinModel {
  std::string sh;       // head
  int st = 0;           // BodyType
  std::string sb, shm;  // body, helmet

  static void Fields(auto&& field) {
    using T = CS_BotSkinModel;
    field("sh", &T::sh);
    field("st", &T::st);
    field("sb", &T::sb);
    field("shm", &T::shm);
  }
};

}  // namespace game
