#pragma once
#include <array>

#include "game/data/SerializableContainer.h"
#include "game/meta/BotModels.h"

namespace game {

// How many bots there are, and how they fight. Seconds, metres, degrees; chances in percent.
struct BotsConfigContainer : SerializableContainer, BotConfigModel {
  bool UseBotsPreset = false;
  int CountBots = 3;
  float BotCreationDelayMin = 5, BotCreationDurstion = 120;
  int ChanceCritical = 80;

  static void Fields(auto&& field) {
    using T = BotsConfigContainer;
    BotConfigModel::Fields(field);
    field(
        Names<&T::UseBotsPreset, &T::CountBots, &T::BotCreationDelayMin, &T::BotCreationDurstion, &T::ChanceCritical>);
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
