#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/meta/PlayerAppearance.h"

namespace game {

// A bot to be looked at, as a developer has dressed it.
struct BotSettingsData {
  struct Look : PlayerAppearance {  // its fields are saved under other names than the server's
    static void Fields(auto&& field) {
      field("_type", &PlayerAppearance::Type);
      field("_helmetId", &PlayerAppearance::HelmetId);
      field("_headId", &PlayerAppearance::HeadId);
      field("_bodyId", &PlayerAppearance::BodyId);
    }
  };
  Look BodyPart{{.Type = BodyType::HumanMale}};
  int WeaponId = 0;  // index in the server's list of weapons
};

// The bots of the next battle in the artists' mode. They are saved on this device.
struct BotsSettingsData {
  std::vector<BotSettingsData> data;

  static BotsSettingsData Load();
  void Save() const;
};

}  // namespace game
