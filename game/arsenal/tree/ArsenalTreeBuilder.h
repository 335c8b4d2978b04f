#pragma once
#include "game/arsenal/tree/TreeBuilder.h"

namespace game {

// All weapons, each behind those that lead to it, without the upgrades between them.
class ArsenalTreeBuilder final : public TreeBuilder {
 public:
  // Anew, from the node that opens nothing. Only the default weapon is bright, until the next update.
  void Build(const WeaponProgressNode& first, const Settings&, int defaultWeaponId);
  void UpdateNodes() override;

 private:
  std::vector<WeaponProgressNode*> Next(const WeaponProgressNode& node) const override { return node.ChildWeapons(); }
  bool KeepsRow(const WeaponProgressNode& node) const override { return node.ChildWeapons().size() < 2; }
  bool ShouldBeActive(const WeaponProgressNode&) const override;

  int m_defaultWeaponId = 0;
};

}  // namespace game
