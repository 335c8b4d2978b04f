#pragma once
#include "game/data/SerializableContainer.h"
#include "game/meta/BotModels.h"

namespace game {

// How many bots there are, and how they fight. Seconds, metres, degrees; chances in percent.
struct BotsConfigContainer : SerializableContainer, BotConfigModel {
  bool UseBotsPreset = false;
  int CountBots = 3;
  float BotCreationDelayMin = 5, BotCreationDurstion = 120;
  int ChanceCritical = 80;

  BotsConfigContainer()
      : BotConfigModel{.vision_angle = 7,
                       .vision_distance = 10,
                       .dodge_distance_min = 1,
                       .dodge_distance_max = 2.5,
                       .chance_dodge = 80,
                       .dodge_stop_time = 2,
                       .chance_counter_attack = 80,
                       .counter_attack_hp = 80,
                       .attack_distance = 10,
                       .chance_probability_hit = 60,
                       .chance_headshot = 10} {}

  static void Fields(auto&& field) {
    using T = BotsConfigContainer;
    BotConfigModel::Fields(field);
    field(
        Names<&T::UseBotsPreset, &T::CountBots, &T::BotCreationDelayMin, &T::BotCreationDurstion, &T::ChanceCritical>);
  }
};

// How one bot behaves. Set by code, not by designers; clients send the fields in this order.
struct BotSettingsContainer {
  bool IsImmortal = false, IsActivateShoot = false, IsMoveByPoints = false, IsRespawn = false;
  bool operator==(const BotSettingsContainer&) const = default;
};

}  // namespace game
