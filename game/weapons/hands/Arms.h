#pragma once
#include <vector>

#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/hands/MeleeWeaponController.h"

namespace game {

// What somebody has to fight with, and what of it is in the hands.
struct Arms {
  std::vector<Ref<IWeaponController>> mainWeapons;  // by slot; none: couldn't be made
  Ref<MeleeWeaponController> knife;
  Ref<IWeaponController> current;
  int selectedSlot = 0;  // of the next life, too
  WeaponInternalType inUse = WeaponInternalType::Main;

  Ref<IWeaponController> At(int slot) const {
    return slot >= 0 && slot < std::ssize(mainWeapons) ? mainWeapons[std::size_t(slot)] : nullptr;
  }
};

}  // namespace game
