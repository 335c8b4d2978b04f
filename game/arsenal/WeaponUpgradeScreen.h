#pragma once
#include <optional>
#include <string>

#include "game/data/IconContainers.h"
#include "game/gui/IInventoryScreen.h"
#include "game/meta/server/PendingRequest.h"

namespace engine {
class Image;
class ScrollView;
}  // namespace engine

namespace game {

class ServerWeaponContainer;
class UpgradeElement;
class UpgradeTreeBuilder;
class WeaponBlock;
class WeaponProgress;
class WeaponProgressNode;

// Shows one weapon's tree of upgrades. Here the player buys them, and equips and paints the weapon.
class WeaponUpgradeScreen : public InventoryScreen {
 public:
  void Init(const ServerWeaponContainer&, int slotIndex);
  Ref<WeaponBlock> Block() const { return m_weaponBlockView; }

  bool CoversBattleButton() const override { return true; }

  void OnHide(bool hidden) override;

  static void Fields(auto&& field) {
    using T = WeaponUpgradeScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_resourceIconContainer, &T::m_treeBuilder, &T::m_backImg, &T::m_targetScroll,
                &T::m_weaponBlockView>);
  }

 private:
  void ListenToServer();
  void BuildTree(int weaponId);
  void StageWeapon();
  void UpdateScreenView();
  void OnPaintChanged(bool isPaint);

  void OnNodePressed(UpgradeElement&);
  void OnNodeDoubleClick(UpgradeElement&);
  void MoveTo(UpgradeElement&);
  void PeekNextNode();
  void ShowNode(WeaponProgressNode&);

  void OnPurchaseRequest(WeaponProgressNode&);
  void OnWeaponBought(const WeaponProgress&);
  void OnUpgradeBought(const WeaponProgress&);

  void OnEquipButtonPressed(int weaponId);
  void OnEquipAnswered(bool isEquipped);

  Ref<ResourceIconContainer> m_resourceIconContainer;
  Ref<UpgradeTreeBuilder> m_treeBuilder;
  Ref<Image> m_backImg;
  Ref<ScrollView> m_targetScroll;
  Ref<WeaponBlock> m_weaponBlockView;

  int m_weaponId = 0, m_slotIndex = 0;
  Ref<UpgradeElement> m_selectedElement, m_rootElement;
  std::optional<PendingRequest> m_purchase, m_equipping;
};

}  // namespace game
