#pragma once
#include <string>
#include <vector>

#include "game/arsenal/slots/WeaponSlot.h"
#include "game/gui/IInventoryScreen.h"

namespace game {

// Asks into which slot a weapon shall go.
class ChangeMainWeaponDialog : public InventoryScreen {
 public:
  void Init(int weaponId, Delegate<> equipped);

  static void Fields(auto&& field) {
    using T = ChangeMainWeaponDialog;
    InventoryScreen::Fields(field);
    field(Names<&T::m_weaponSlots>);
  }

 private:
  void OnSlotPressed(int slot);

  std::vector<Ref<WeaponSlot>> m_weaponSlots;
  GuiWeaponFactory m_weaponFactory;
  int m_weaponId = 0;
  Delegate<> m_equipped;
};

}  // namespace game
