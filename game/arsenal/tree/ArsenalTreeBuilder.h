#pragma once
#include "game/arsenal/tree/TreeBuilder.h"

namespace game {

// All weapons, each behind those that lead to it, without the upgrades between them.
class ArsenalTreeBuilder final : public TreeBuilder {
 public:
  // Replaces the tree. `first`: the root, which opens nothing. Until UpdateNodes only the default weapon is bright.
  void Build(const WeaponProgressNode& first, const Settings&, int defaultWeaponId);
  void UpdateNodes() override;

 private:
  std::vector<WeaponProgressNode*> Next(const WeaponProgressNode& node) const override { return node.ChildWeapons(); }
  bool KeepsRow(const WeaponProgressNode& node) const override { return node.ChildWeapons().size() < 2; }
  bool ShouldBeActive(const WeaponProgressNode&) const override;

  int m_defaultWeaponId = 0;
};

}  // namespace game
