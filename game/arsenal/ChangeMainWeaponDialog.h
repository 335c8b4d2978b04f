#pragma once
#include <string>
#include <vector>

#include "game/arsenal/slots/WeaponSlot.h"
#include "game/gui/GuiController.h"
#include "game/gui/IInventoryScreen.h"

namespace game {

// Asks into which hand a weapon shall go.
class ChangeMainWeaponDialog : public GuiController, public IInventoryScreen {
 public:
  void Init(int weaponId, Delegate<> equipped);

  std::string ScreenName() const override;
  bool ShowPlayerCanvas() const override { return false; }
  bool CameraActive() const override { return true; }

  static void Fields(auto&& field) {
    using T = ChangeMainWeaponDialog;
    GuiController::Fields(field);
    field(Names<&T::m_screenName, &T::m_weaponSlots>);
  }

 private:
  void OnSlotPressed(int slot);

  std::string m_screenName;  // key
  std::vector<Ref<WeaponSlot>> m_weaponSlots;
  GuiWeaponFactory m_weaponFactory;
  int m_weaponId = 0;
  Delegate<> m_equipped;
};

}  // namespace game
