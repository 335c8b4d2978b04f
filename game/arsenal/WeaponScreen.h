#pragma once
#include <string>

#include "game/gui/GuiController.h"
#include "game/gui/IInventoryScreen.h"

namespace engine {
class Image;
class Text;
struct Button;
struct ToggleGroup;
}  // namespace engine

namespace game {

class ServerWeaponContainer;
class WeaponSlotsWidget;

// Presents a weapon that is new. One can take it into a hand at once, or see its upgrades.
class WeaponScreen : public GuiController, public IInventoryScreen {
 public:
  enum class ScreenMode { Presentation, Equip };
  void Init(const ServerWeaponContainer&, int slotIndex);
  void SetMode(ScreenMode);
  void OnWeaponTouched() { SetMode(ScreenMode::Presentation); }

  std::string ScreenName() const override;
  bool ShowPlayerCanvas() const override { return false; }
  bool CameraActive() const override { return false; }
  bool CoversBattleButton() const override { return true; }

  void AnimateClose(Action done) override;
  void OnStart() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = WeaponScreen;
    GuiController::Fields(field);
    field(Names<&T::m_screenName, &T::m_weaponSlots, &T::m_weaponName, &T::m_newWeaponText, &T::m_equipButton,
                &T::m_upgradeButton, &T::m_equipWeaponButton, &T::m_backButtonAlpha, &T::OnWeaponTouched>);
  }

 private:
  void ShowSlots();
  void UpdateButtons();
  void OnUpgradePressed();
  void OnEquipWeaponPressed();

  std::string m_screenName;  // key
  Ref<WeaponSlotsWidget> m_weaponSlots;
  Ref<Image> m_weaponName;
  Ref<Text> m_newWeaponText;
  Ref<Button> m_equipButton, m_upgradeButton, m_equipWeaponButton;  // chooses a hand; opens the upgrades; takes it
  float m_backButtonAlpha = 1;

  ScreenMode m_currentMode = ScreenMode::Presentation;
  int m_weaponId = 0, m_slotIndex = 0;
};

}  // namespace game
