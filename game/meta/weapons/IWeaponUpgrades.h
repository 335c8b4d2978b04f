#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "game/foundation/TheGame.h"
#include "game/meta/weapons/WeaponProgress.h"
#include "game/meta/weapons/WeaponStats.h"

namespace game {

// The progression of all weapons. A new configuration replaces everything here; a purchase refreshes what it touches.
struct IWeaponUpgrades {
  virtual ~IWeaponUpgrades() = default;
  Event<> Updated;
  // These three lists are in the configuration's order.
  virtual const std::vector<Ref<game::WeaponProgress>>& WeaponProgress() const = 0;
  virtual const std::vector<game::WeaponStats>& WeaponStats() const = 0;
  virtual const std::vector<game::UpgradeStats>& UpgradeStats() const = 0;
  virtual WeaponProgressTree& Tree() = 0;
  virtual int FindProgressIdByWeaponId(int weaponId) const = 0;  // -1: none
  // The weapons in whose branches the node's parents stand.
  virtual std::vector<Ref<game::WeaponProgress>> FindFirstParentWeaponNodes(int progressId) const = 0;
  // Whether the node is finished, or one of its parents is, or it has no parents.
  virtual bool IsUpgradeAwaliableByParent(int progressId) const = 0;
};
inline IWeaponUpgrades& Upgrades() { return *TheGame::ioc().getClass<IWeaponUpgrades>(); }
inline std::size_t OpenedUpgrades(int weaponId) {
  const WeaponStats* weapon = FindBy(Upgrades().WeaponStats(), weaponId, &WeaponStats::Id);
  return weapon ? weapon->CurrentUpgrades.size() : 0;
}

}  // namespace game
