#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
}

namespace game {

enum class AbilitySkinType { None, Invisibility };

struct AbilitySkinsData {
  AbilitySkinType type = AbilitySkinType::None;
  Ref<Material> materialFpv, materialTpv;  // for the player's own eyes, and for all others
  std::string keywordFpv, keywordTpv;
};

// How characters look while an ability is on them.
struct AbilitySkinsContainer : Asset {
  std::vector<AbilitySkinsData> skinsData;
  Ref<Material> GetMaterial(bool fpv, AbilitySkinType) const;  // a new one each time; the caller destroys it
  static void Fields(auto&& field) { field(Names<&AbilitySkinsContainer::skinsData>); }
};

}  // namespace game
