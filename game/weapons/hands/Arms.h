#pragma once
#include <vector>

#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/hands/MeleeWeaponController.h"

namespace game {

// All weapons of a player, and which one is in the hands.
struct Arms {
  std::vector<Ref<IWeaponController>> mainWeapons;  // by slot; null: it couldn't be made
  Ref<MeleeWeaponController> knife;
  Ref<IWeaponController> current;
  int selectedSlot = 0;  // of the gun in use; while the player is dead, of the gun for the next life
  WeaponInternalType inUse = WeaponInternalType::Main;

  Ref<IWeaponController> At(int slot) const {
    return slot >= 0 && slot < std::ssize(mainWeapons) ? mainWeapons[std::size_t(slot)] : nullptr;
  }
};

}  // namespace game
