#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// The perks of a weapon, as designers store them.
struct WeaponAbilityCollection : Asset {
  struct WeaponAbilitySerialized {
    std::string type;  // class of the perk
    std::string json;  // the perk's fields
  };
  std::vector<WeaponAbilitySerialized> abilitiesJsonCollection;
  static void Fields(auto&& field) { field(Names<&WeaponAbilityCollection::abilitiesJsonCollection>); }
};

}  // namespace game
