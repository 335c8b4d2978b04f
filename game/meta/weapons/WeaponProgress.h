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
  int WeaponId() const { return m_config.weapon_id; }        // 0: opens no weapon
  int WeaponOwner() const { return m_config.weapon_owner; }  // the weapon in whose branch it stands
  int UpgradeId() const { return m_config.upgrade_id; }
  const CS_Coin& Price() const { return m_price; }  // of a weapon: the weapon's own

  bool Opened() const { return m_isOpened; }
  bool Bought() const { return m_isBought; }
  bool CanOpenNewWeapon() const { return WeaponId() > 0; }
  bool IsFirst() const { return WeaponId() == 0 && UpgradeId() == 0; }  // opens nothing: a beginning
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

// The same nodes as a tree. One with several parents stands below each of them.
class WeaponProgressNode : public Tracked {
 public:
  WeaponProgressNode(WeaponProgress& data, Ref<WeaponProgressNode> parent) : m_data(data), m_parent(parent) {}

  WeaponProgress& WeaponProgressData() const { return m_data; }
  Ref<WeaponProgressNode> ParentNode() const { return m_parent; }
  const std::vector<WeaponProgressNode*>& ChildNodes() const { return m_childNodes; }
  const std::vector<WeaponProgressNode*>& ChildWeapons() const { return m_childWeapons; }  // next ones on each way down
  const std::vector<WeaponProgressNode*>& RecurciveChildNodes() const { return m_recurciveChildNodes; }  // depth first
  Ref<WeaponProgressNode> RootNode() const { return m_root; }  // the weapon whose branch this is
  bool IsRoot() const { return m_root.Get() == this; }
  bool AnyParentNodeOpened() const { return m_parent && m_parent->m_data.Finished(); }
  bool HasAvaliableNestedUpgrades() const;
  Ref<WeaponProgressNode> FirstMissing() const;  // what must be bought before; null: nothing
  int Step() const;                              // of an upgrade: which one it is, counted from its weapon
  void Log() const;

 private:
  friend class WeaponProgressTree;
  WeaponProgress& m_data;
  Ref<WeaponProgressNode> m_parent, m_root;
  std::vector<WeaponProgressNode*> m_childNodes, m_childWeapons, m_recurciveChildNodes;
};

class WeaponProgressTree {
 public:
  // From the node with id 0; without one the tree is empty.
  explicit WeaponProgressTree(const std::vector<Ref<WeaponProgress>>& entries);

  const std::vector<WeaponProgressNode*>& AllNodes() const { return m_allNodes; }  // below the root, each id once
  const std::vector<WeaponProgressNode*>& WeaponNodes() const { return m_weaponNodes; }
  Ref<WeaponProgressNode> GetTreeFrom(int weaponId);  // 0: the whole tree. Makes the weapon RootNode of all below it

 private:
  using Entries = std::vector<Ref<WeaponProgress>>;
  WeaponProgressNode& Add(WeaponProgress& data, Ref<WeaponProgressNode> parent);
  void Grow(WeaponProgressNode& node, WeaponProgressNode* branch, const Entries& entries);

  std::vector<std::unique_ptr<WeaponProgressNode>> m_nodes;  // the root first
  std::vector<WeaponProgressNode*> m_allNodes, m_weaponNodes;
};

}  // namespace game
