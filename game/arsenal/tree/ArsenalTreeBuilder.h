#pragma once
#include "game/arsenal/tree/TreeBuilder.h"

namespace game {

// All weapons, each to the right of those that lead to it, without the upgrades between them.
class ArsenalTreeBuilder final : public TreeBuilder {
 public:
  // Replaces the tree. `first` is the root, which is neither a weapon nor an upgrade. Only the default weapon's card is
  // bright; UpdateNodes makes that one pale, too.
  void Build(const WeaponProgressNode& first, const Settings&, int defaultWeaponId);
  void UpdateNodes() override;

 private:
  std::vector<WeaponProgressNode*> Next(const WeaponProgressNode& node) const override { return node.ChildWeapons(); }
  bool KeepsRow(const WeaponProgressNode& node) const override { return node.ChildWeapons().size() < 2; }
  bool ShouldBeActive(const WeaponProgressNode&) const override;

  int m_defaultWeaponId = 0;
};

}  // namespace game
