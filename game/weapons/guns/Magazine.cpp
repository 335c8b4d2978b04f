#include "game/weapons/guns/Magazine.h"

#include <algorithm>

#include "game/data/weapons/ServerWeaponContainer.h"

namespace game {

Magazine Magazine::Full(const ServerWeaponContainer& weapon) {
  const int clip = weapon.Clip(), all = weapon.MaxAmmo();
  return {.size = clip, .clip = clip, .reserve = all == Endless ? Endless : std::max(0, all - clip)};
}

void Magazine::Load() {
  const int wanted = size - clip, loaded = reserve == Endless ? wanted : std::min(wanted, reserve);
  clip += loaded;
  if (reserve != Endless) reserve -= loaded;
}

void Magazine::Change(int rounds) { clip = std::clamp(clip + rounds, 0, size); }

}  // namespace game
