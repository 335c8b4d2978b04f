#pragma once
#include <array>

#include "game/data/SerializableContainer.h"
#include "game/meta/BotModels.h"

namespace game {

// How bots fight, if UseBotsPreset says so; else as the server has sent. Seconds, metres, degrees; chances in percent.
struct BotsConfigContainer : SerializableContainer, BotConfigModel {
  bool UseBotsPreset = false;

  static void Fields(auto&& field) {
    BotConfigModel::Fields(field);
    field(Names<&BotsConfigContainer::UseBotsPreset>);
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
