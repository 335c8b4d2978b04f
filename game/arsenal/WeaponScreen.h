#pragma once
#include <string>

#include "game/gui/IInventoryScreen.h"

namespace engine {
class Image;
class Text;
struct Button;
}  // namespace engine

namespace game {

class ServerWeaponContainer;
class WeaponSlotsWidget;

// Presents a new weapon. The player can equip it at once, or see its upgrades.
class WeaponScreen : public InventoryScreen {
 public:
  enum class ScreenMode { Presentation, Equip };
  void Init(const ServerWeaponContainer&, int slotIndex);
  void SetMode(ScreenMode);
  void OnWeaponTouched() { SetMode(ScreenMode::Presentation); }

  bool CameraActive() const override { return false; }
  bool CoversBattleButton() const override { return true; }

  void AnimateClose(Action done) override;
  void OnStart() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = WeaponScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_weaponSlots, &T::m_weaponName, &T::m_newWeaponText, &T::m_equipButton, &T::m_upgradeButton,
                &T::m_equipWeaponButton, &T::m_backButtonAlpha, &T::OnWeaponTouched>);
  }

 private:
  void HideSlots();
  void ShowSlots();
  void UpdateButtons();
  void OnUpgradePressed();
  void OnEquipWeaponPressed();

  Ref<WeaponSlotsWidget> m_weaponSlots;
  Ref<Image> m_weaponName;
  Ref<Text> m_newWeaponText;
  Ref<Button> m_equipButton;        // shows the slots to choose from
  Ref<Button> m_upgradeButton;      // opens the upgrades
  Ref<Button> m_equipWeaponButton;  // puts the weapon into the chosen slot
  float m_backButtonAlpha = 1;

  ScreenMode m_currentMode = ScreenMode::Presentation;
  int m_weaponId = 0, m_slotIndex = 0;
};

}  // namespace game
