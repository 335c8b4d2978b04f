#pragma once
#include <string_view>
#include <vector>

#include "game/data/abilities/ActiveAbility.h"

namespace game {

// Every ability, tuned by the server's list.
struct IAbilitiesData {
  static constexpr std::string_view DEFAULT_ACTIVE_ABILITY = "GrenadeAbility";
  virtual ~IAbilitiesData() = default;
  virtual const std::vector<Ref<ArmorAbility>>& AllArmorAbilities() const = 0;
  virtual const std::vector<Ref<ActiveAbility>>& AllActiveAbilities() const = 0;
  // Null if there is no such ability, with an error in the log.
  virtual Ref<ArmorAbility> GetArmorAbilityByPresetId(std::string_view) const = 0;
  virtual Ref<ActiveAbility> GetActiveAbilityByPresetId(std::string_view) const = 0;
  virtual Ref<ActiveAbility> GetActiveAbilityByType(ActiveAbilityType) const = 0;
};

}  // namespace game
