#pragma once
#include <memory>

#include "game/arsenal/tree/TreeBuilder.h"

namespace game {

// The tree of one weapon. On the weapon's right stand its upgrades and the weapons that they lead to; on its left stand
// the weapons and upgrades that lead to it.
class UpgradeTreeBuilder final : public TreeBuilder {
 public:
  UpgradeElement& Build(WeaponProgressNode& weapon, const Settings&);  // replaces the tree; returns the weapon's card
  void UpdateNodes() override;

 private:
  std::vector<WeaponProgressNode*> Next(const WeaponProgressNode&) const override;
  bool KeepsRow(const WeaponProgressNode&) const override;
  bool ShouldBeActive(const WeaponProgressNode&) const override;
  void AddParentWeapon(WeaponProgress&, int column, int row);

  int m_weaponId = 0;
  std::vector<std::unique_ptr<WeaponProgressNode>> m_parents;
};

}  // namespace game
