#pragma once
#include <vector>
#include "engine/core/Event.h"
#include "game/meta/RemoteGameConfig.h"

namespace game {

// One node of the progression graph, and how far the player is with it.
class WeaponProgress : public Tracked {
 public:
  const RemoteWeaponProgressConfig& Config() const;
  int Id() const;
  int WeaponId() const;     // 0: opens no weapon
  int WeaponOwner() const;  // whose branch it stands in
  int UpgradeId() const;
  const CS_Coin& Price() const;  // of a weapon: the weapon's own
  int ExpToOpen() const;

  bool Opened() const;
  bool Bought() const;
  bool CanOpenNewWeapon() const;
  bool IsFirst() const;   // opens nothing: a beginning
  bool Finished() const;  // a weapon: bought; else opened
  bool AvaliableByParent() const;
  bool AvaliableForPurchase() const;
  bool CanBePurchased() const;  // and there is the money

  bool IsChildOf(const WeaponProgress&) const;
  void TryRecieveUpgrade();
  void TryBuyWeapon();
};

// The same nodes as a tree.
class WeaponProgressNode : public Tracked {
 public:
  WeaponProgress& WeaponProgressData() const;
  Ref<WeaponProgressNode> ParentNode() const;
  const std::vector<WeaponProgressNode*>& ChildNodes() const;
  const std::vector<WeaponProgressNode*>& ChildWeapons() const;
  const std::vector<WeaponProgressNode*>& RecurciveChildNodes() const;  // depth first
  Ref<WeaponProgressNode> RootNode() const;                             // the weapon whose branch this is
  bool IsRoot() const;
  bool AnyParentNodeOpened() const;
  bool HasAvaliableNestedUpgrades() const;
};

class WeaponProgressTree {
 public:
  const std::vector<WeaponProgressNode*>& AllNodes() const;
  const std::vector<WeaponProgressNode*>& WeaponNodes() const;
  Ref<WeaponProgressNode> GetTreeFrom(int weaponId);  // 0: the whole tree
};

struct IWeaponUpgrades {
  virtual ~IWeaponUpgrades() = default;
  Event<> Updated;
  virtual const std::vector<Ref<game::WeaponProgress>>& WeaponProgress() const = 0;  // in the configuration's order,
  virtual const std::vector<game::WeaponStats>& WeaponStats() const = 0;             // like these
  virtual const std::vector<game::UpgradeStats>& UpgradeStats() const = 0;
  virtual WeaponProgressTree& Tree() = 0;
  virtual int FindProgressIdByWeaponId(int weaponId) const = 0;  // -1: none
  virtual std::vector<Ref<game::WeaponProgress>> FindFirstParentWeaponNodes(int progressId) const = 0;
  virtual bool IsUpgradeAwaliableByParent(int progressId) const = 0;
};

}  // namespace game
