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
    GuiController::Fields(field);
    field(Names<&WeaponSlotsWidget::m_weaponSlotsViews>);
  }

 private:
  std::vector<Ref<SlotView>> m_weaponSlotsViews;
  GuiWeaponFactory m_weaponFactory;
};

}  // namespace game
