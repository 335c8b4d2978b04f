#pragma once
#include <deque>
#include <string>
#include <vector>
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class ServerWeaponContainer;

struct BoughtWeaponData {
  int Id = 0, ProgressId = 0, Exp = 0;  // ProgressId: the node that opened the weapon
  std::string ResourceName;
  int Tier = 0;
};

// Weapons that the player owns, and those that are for sale at the player's level.
struct IBoughtWeaponStorage {
  virtual ~IBoughtWeaponStorage() = default;
  virtual const std::deque<BoughtWeaponData>& Weapons() const = 0;  // its elements never move
  virtual std::vector<const ServerWeaponContainer*> AvaliableForPurchase() const = 0;
  // Weapons that came with the player's present level, and aren't bought yet.
  virtual std::vector<const ServerWeaponContainer*> AvaliableForPurchaseOnCurrentLevel() const = 0;
  virtual const BoughtWeaponData* TryGet(int weaponId, bool silent = false) const = 0;
  virtual bool IsPurchased(int weaponId) const = 0;
  virtual bool CanPurchaseByLevel(int weaponId) const = 0;
  virtual bool CanPurchaseByLevel(const ServerWeaponContainer&) const = 0;
};

}  // namespace game
