#pragma once
#include <memory>

#include "game/arsenal/tree/TreeBuilder.h"

namespace game {

// A weapon with its upgrades and the weapons behind them. On the left what leads to it.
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
