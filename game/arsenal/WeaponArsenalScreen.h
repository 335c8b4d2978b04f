#pragma once
#include <string>

#include "game/gui/IInventoryScreen.h"

namespace game {

class ArsenalLeveLineView;
class PlayerProgressView;
class ScrollSwipeControl;
class UpgradeElement;
class WeaponGridBuilder;

// Every weapon that a player can own. A press leads to the weapon.
class WeaponArsenalScreen : public InventoryScreen {
 public:
  static constexpr int NoSlot = -1;  // the player chooses the slot when a weapon is equipped
  void Init(int slotIndex = NoSlot);

  bool CoversBattleButton() const override { return true; }

  void AnimateClose(Action done) override;
  void OnHide(bool hidden) override;

  static void Fields(auto&& field) {
    using T = WeaponArsenalScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_gridBuilder, &T::m_playerProgressView, &T::m_arsenalLeveLineView, &T::m_arsenalScroll,
                &T::m_arsenalLeveLineViewLeftPaddidng>);
  }

 private:
  void Build();
  void BuildLevelLine();
  void ScrollToDefaultWeapon();
  void UpdateScreenView();
  void OnNodePressed(UpgradeElement&);

  Ref<WeaponGridBuilder> m_gridBuilder;
  Ref<PlayerProgressView> m_playerProgressView;
  Ref<ArsenalLeveLineView> m_arsenalLeveLineView;
  Ref<ScrollSwipeControl> m_arsenalScroll;
  int m_arsenalLeveLineViewLeftPaddidng = -350;

  int m_slotIndex = NoSlot;
};

}  // namespace game
