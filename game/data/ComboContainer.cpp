#include "game/data/ComboContainer.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <ranges>

namespace game {

int ComboInfo::PriorityByGeneralType(GlobalComboType type) const {
  const GlobalTypeInfo* found = FindBy(globalTypes, type, &GlobalTypeInfo::type);
  return found ? found->prio : 0;
}

const ComboInfo* ComboContainer::GetInfoCombo(ComboType type) const {
  return FindBy(combos, type, &ComboInfo::trigger);
}

int ComboContainer::MostForKill() const {
  std::map<GlobalComboType, int> best;
  for (const ComboInfo& combo : combos) {
    for (const auto& group : combo.globalTypes) best[group.type] = std::max(best[group.type], combo.addedPoints);
  }
  const auto points = std::views::values(best);
  return std::accumulate(points.begin(), points.end(), 0);
}

std::vector<ComboInfo> ComboContainer::GetCombosByGeneralType(GlobalComboType type) const {
  std::vector<ComboInfo> found;
  std::ranges::copy_if(combos, std::back_inserter(found), [type](const ComboInfo& combo) {
    return std::ranges::count(combo.globalTypes, type, &ComboInfo::GlobalTypeInfo::type) > 0;
  });
  return found;
}

static const Registered<ComboContainer> registered;

}  // namespace game
