#include "game/data/ComboContainer.h"

#include <algorithm>

namespace game {

int ComboInfo::PriorityByGeneralType(GlobalComboType type) const {
  const auto found = std::ranges::find(globalTypes, type, &GlobalTypeInfo::type);
  return found == globalTypes.end() ? 0 : found->prio;
}

const ComboInfo* ComboContainer::GetInfoCombo(ComboType type) const {
  const auto found = std::ranges::find(combos, type, &ComboInfo::trigger);
  return found == combos.end() ? nullptr : &*found;
}

static const Registered<ComboContainer> registered;

}  // namespace game
