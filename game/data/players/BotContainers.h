#pragma once
#include <array>

#include "game/data/SerializableContainer.h"

namespace game {

// How many bots there are, and how they fight. Seconds, metres, degrees; chances in percent.
struct BotsConfigContainer : SerializableContainer {
  bool UseBotsPreset = false;
  int CountBots = 3;
  float BotCreationDelayMin = 5, BotCreationDurstion = 120;
  float vision_angle = 7, vision_distance = 10;
  float dodge_distance_min = 1, dodge_distance_max = 2.5f, dodge_stop_time = 2;
  int chance_dodge = 80, ChanceCritical = 80, chance_counter_attack = 80, counter_attack_hp = 80;
  float attack_distance = 10;
  int chance_probability_hit = 60, chance_headshot = 10;

  static void Fields(auto&& field) {
    using T = BotsConfigContainer;
    field(Names<&T::UseBotsPreset, &T::CountBots, &T::BotCreationDelayMin, &T::BotCreationDurstion, &T::vision_angle,
                &T::vision_distance, &T::dodge_distance_min, &T::dodge_distance_max, &T::chance_dodge,
                &T::dodge_stop_time, &T::ChanceCritical, &T::chance_counter_attack, &T::counter_attack_hp,
                &T::attack_distance, &T::chance_probability_hit, &T::chance_headshot>);
  }
};

// Of a test bot; made in code.
struct BotSettingsContainer {
  bool IsImmortal = false, IsRespawn = false, IsActivateShoot = false, IsMoveByPoints = false;

  BotSettingsContainer() = default;
  // As the dialog for test bots lists them: immortal, shoots, moves along points, comes back.
  explicit BotSettingsContainer(const std::array<bool, 4>& flags)
      : IsImmortal(flags[0]), IsRespawn(flags[3]), IsActivateShoot(flags[1]), IsMoveByPoints(flags[2]) {}
};

}  // namespace game
