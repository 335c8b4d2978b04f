#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/meta/PlayerAppearance.h"

namespace game {

// A bot to be looked at, as a developer has dressed it.
struct BotSettingsData {
  PlayerAppearance BodyPart;
  int WeaponId = 0;  // place among the server's weapons
};

// Those of the next battle in the artists' mode. The device remembers them.
struct BotsSettingsData {
  std::vector<BotSettingsData> data;

  static BotsSettingsData Load();
  void Save() const;
};

}  // namespace game
