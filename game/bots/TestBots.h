#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/meta/PlayerAppearance.h"

namespace game {

// A bot to be looked at, as a developer has dressed it.
struct BotSettingsData {
  struct Look : PlayerAppearance {  // by other names than the server has for it
    static void Fields(auto&& field) {
      field("_type", &PlayerAppearance::Type);
      field("_helmetId", &PlayerAppearance::HelmetId);
      field("_headId", &PlayerAppearance::HeadId);
      field("_bodyId", &PlayerAppearance::BodyId);
    }
  };
  Look BodyPart{{.Type = BodyType::HumanMale}};
  int WeaponId = 0;  // place among the server's weapons
};

// Those of the next battle in the artists' mode. The device remembers them.
struct BotsSettingsData {
  std::vector<BotSettingsData> data;

  static BotsSettingsData Load();
  void Save() const;
};

}  // namespace game
