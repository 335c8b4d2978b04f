#include <algorithm>

#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

class BoughtWeaponStorage final : public Tracked, public IBoughtWeaponStorage {
 public:
  BoughtWeaponStorage(Ref<IGameModel> gameModel, Ref<IWeaponUpgrades> upgrades, Ref<IWeaponServerConfigs> configs)
      : m_player(gameModel->Player()), m_upgrades(upgrades), m_configs(configs) {
    m_upgrades->Updated += {this, &BoughtWeaponStorage::CheckForPurchasedWeapons};
    CheckForPurchasedWeapons();
  }

  const std::deque<BoughtWeaponData>& Weapons() const override { return m_weapons; }
  std::vector<const ServerWeaponContainer*> AvaliableForPurchase() const override {
    return NotPurchased([this](const ServerWeaponContainer& weapon) { return CanPurchaseByLevel(weapon); });
  }
  std::vector<const ServerWeaponContainer*> AvaliableForPurchaseOnCurrentLevel() const override {
    return NotPurchased([this](const ServerWeaponContainer& weapon) { return weapon.Tier() == Level(); });
  }

  const BoughtWeaponData* TryGet(int weaponId, bool silent) const override {
    const BoughtWeaponData* found = FindBy(m_weapons, weaponId, &BoughtWeaponData::Id);
    if (!found && !silent) CinderLog::LogWarning("Weapon with {0} id is not purchased.", weaponId);
    return found;
  }
  bool IsPurchased(int weaponId) const override { return TryGet(weaponId, /*silent=*/true) != nullptr; }

  bool CanPurchaseByLevel(int weaponId) const override {
    const ServerWeaponContainer* weapon = m_configs->Find(weaponId);
    return weapon && CanPurchaseByLevel(*weapon);
  }
  bool CanPurchaseByLevel(const ServerWeaponContainer& weapon) const override { return Level() >= weapon.Tier(); }

 private:
  int Level() const { return m_player.PlayerDynamicInfo().Level; }

  std::vector<const ServerWeaponContainer*> NotPurchased(auto&& fits) const {
    std::vector<const ServerWeaponContainer*> weapons;
    for (const ServerWeaponContainer& weapon : m_configs->All()) {
      if (!IsPurchased(weapon.Id()) && fits(weapon)) weapons.push_back(&weapon);
    }
    return weapons;
  }

  // What a player has bought stays, whatever later profiles say. Another player begins with nothing.
  void CheckForPurchasedWeapons() {
    if (std::exchange(m_owner, m_player.Id()) != m_player.Id()) m_weapons.clear();
    for (const WeaponList::Weapon& owned : m_player.WeaponList().Weapons) {
      const int progressId = m_upgrades->FindProgressIdByWeaponId(owned.Id);
      const ServerWeaponContainer* weapon = m_configs->Find(owned.Id);
      if (progressId == -1 || !weapon) continue;
      BoughtWeaponData* known = FindBy(m_weapons, owned.Id, &BoughtWeaponData::Id);
      (known ? *known : m_weapons.emplace_back()) = {
          .Id = owned.Id,
          .ProgressId = progressId,
          .Exp = owned.Exp,
          .ResourceName = weapon->ResourceName(),
          .Tier = weapon->Tier(),
      };
    }
  }

  const PlayerState& m_player;
  Ref<IWeaponUpgrades> m_upgrades;
  Ref<IWeaponServerConfigs> m_configs;
  std::deque<BoughtWeaponData> m_weapons;
  std::string m_owner;  // id of the player who owns them
};

}  // namespace

void BoughtWeaponStorageInit(IIoC& services) {
  services.Register<IBoughtWeaponStorage, BoughtWeaponStorage, IGameModel, IWeaponUpgrades, IWeaponServerConfigs>();
}

}  // namespace game
