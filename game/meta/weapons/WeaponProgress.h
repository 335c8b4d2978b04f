#pragma once
#include <memory>
#include <vector>

#include "game/meta/RemoteGameConfig.h"

namespace game {

// One node of the progression graph, and how far the player was with it at the last ApplyConfig.
class WeaponProgress : public Tracked {
 public:
  explicit WeaponProgress(const RemoteWeaponProgressConfig& config) { ApplyConfig(config); }
  void ApplyConfig(const RemoteWeaponProgressConfig& config);

  const RemoteWeaponProgressConfig& Config() const { return m_config; }
  int Id() const { return m_config.id; }
  int WeaponId() const { return m_config.weapon_id; }        // the weapon that the node opens; 0: none
  int WeaponOwner() const { return m_config.weapon_owner; }  // the weapon in whose branch the node stands
  int UpgradeId() const { return m_config.upgrade_id; }
  const CS_Coin& Price() const { return m_price; }  // of a node that opens a weapon: the weapon's price

  bool Opened() const { return m_isOpened; }
  bool Bought() const { return m_isBought; }
  bool CanOpenNewWeapon() const { return WeaponId() > 0; }
  bool IsFirst() const { return WeaponId() == 0 && UpgradeId() == 0; }  // a root: opens neither weapon nor upgrade
  bool Finished() const { return CanOpenNewWeapon() ? m_isBought : m_isOpened; }
  bool AvaliableByParent() const;
  bool AvaliableForPurchase() const;
  bool CanBePurchased() const;  // available, and the player has the soft currency

  bool IsChildOf(const WeaponProgress& node) const;
  void TryRecieveUpgrade() const;
  void TryBuyWeapon() const;

 private:
  RemoteWeaponProgressConfig m_config;
  CS_Coin m_price;
  bool m_isOpened = false, m_isBought = false;
};

// A place in the tree that WeaponProgressTree makes of the graph. A WeaponProgress with several parents has one such
// place below each of them.
class WeaponProgressNode : public Tracked {
 public:
  WeaponProgressNode(WeaponProgress& data, Ref<WeaponProgressNode> parent) : m_data(data), m_parent(parent) {}

  WeaponProgress& WeaponProgressData() const { return m_data; }
  Ref<WeaponProgressNode> ParentNode() const { return m_parent; }
  const std::vector<WeaponProgressNode*>& ChildNodes() const { return m_childNodes; }
  // The nearest weapons below a weapon or the root; an upgrade has none.
  const std::vector<WeaponProgressNode*>& ChildWeapons() const { return m_childWeapons; }
  const std::vector<WeaponProgressNode*>& RecurciveChildNodes() const { return m_recurciveChildNodes; }  // depth first
  Ref<WeaponProgressNode> RootNode() const { return m_root; }  // set by GetTreeFrom: the weapon that it was asked for
  bool IsRoot() const { return m_root.Get() == this; }
  bool AnyParentNodeOpened() const { return m_parent && m_parent->m_data.Finished(); }
  bool HasAvaliableNestedUpgrades() const;
  Ref<WeaponProgressNode> FirstMissing() const;  // the node to buy before this one; null: this one can be bought
  int Step() const;                              // the upgrade's number, counted from its weapon
  void Log() const;

 private:
  friend class WeaponProgressTree;
  WeaponProgress& m_data;
  Ref<WeaponProgressNode> m_parent, m_root;
  std::vector<WeaponProgressNode*> m_childNodes, m_childWeapons, m_recurciveChildNodes;
};

class WeaponProgressTree {
 public:
  // The root is the node with id 0; without that node the tree is empty.
  explicit WeaponProgressTree(const std::vector<Ref<WeaponProgress>>& entries);

  const std::vector<WeaponProgressNode*>& AllNodes() const { return m_allNodes; }  // below the root, each id once
  const std::vector<WeaponProgressNode*>& WeaponNodes() const { return m_weaponNodes; }
  // The weapon's node, which becomes the RootNode of itself and of all nodes below it. 0: the root of the whole tree.
  Ref<WeaponProgressNode> GetTreeFrom(int weaponId);

 private:
  using Entries = std::vector<Ref<WeaponProgress>>;
  WeaponProgressNode& Add(WeaponProgress& data, Ref<WeaponProgressNode> parent);
  void Grow(WeaponProgressNode& node, WeaponProgressNode* branch, const Entries& entries);

  std::vector<std::unique_ptr<WeaponProgressNode>> m_nodes;  // the root first
  std::vector<WeaponProgressNode*> m_allNodes, m_weaponNodes;
};

}  // namespace game
