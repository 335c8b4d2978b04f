#pragma once
#include <vector>

#include "game/arsenal/slots/SlotViews.h"
#include "game/gui/GuiController.h"

namespace game {

// Both hands of the player, in a row.
class WeaponSlotsWidget : public GuiController {
 public:
  Event<int> onSlotPressed;

  void UpdateSlots();

  void OnStart() override;
  static void Fields(auto&& field) {
    using T = WeaponSlotsWidget;
    GuiController::Fields(field);
    field(Names<&T::m_weaponSlotsParent, &T::m_weaponSlotsViews>);
  }

 private:
  Ref<SceneObject> m_weaponSlotsParent;
  std::vector<Ref<SlotView>> m_weaponSlotsViews;
  GuiWeaponFactory m_weaponFactory;
};

}  // namespace game
