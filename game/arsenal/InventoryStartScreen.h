#pragma once
#include <string>

#include "game/arsenal/slots/WeaponSlotsWidget.h"
#include "game/gui/IInventoryScreen.h"

namespace engine {
class Image;
struct Button;
}  // namespace engine

namespace game {

class InventoryPlayerViewNavigator;

// What one takes into the next battle: weapons, ability, looks.
class InventoryStartScreen : public GuiController, public IInventoryScreen, public IInventoryPlayerViewOperator {
 public:
  std::string ScreenName() const override;
  bool ShowPlayerCanvas() const override { return true; }
  bool CameraActive() const override { return true; }
  void SetCameraController(InventoryCameraController&) override;

  void OnSwapWeaponButtonPressed();
  void OnCharacterEditorButtonPressed();

  void AnimateClose(Action done) override;
  void OnStart() override;

  static void Fields(auto&& field) {
    using T = InventoryStartScreen;
    GuiController::Fields(field);
    field(Names<&T::m_screenName, &T::m_weaponSlots, &T::m_switchHandsButton, &T::m_abilityCardImage, &T::m_fireObject,
                &T::m_viewNavigator, &T::OnSwapWeaponButtonPressed, &T::OnCharacterEditorButtonPressed>);
  }

 protected:
  void OnOpened() override;

 private:
  void ShowAbility();
  void LetSwap();

  std::string m_screenName;  // key
  Ref<WeaponSlotsWidget> m_weaponSlots;
  Ref<Button> m_switchHandsButton;
  Ref<Image> m_abilityCardImage;
  Ref<SceneObject> m_fireObject;
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;
};

}  // namespace game
