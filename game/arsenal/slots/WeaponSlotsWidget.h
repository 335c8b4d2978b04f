#pragma once
#include <vector>

#include "game/arsenal/slots/WeaponSlot.h"
#include "game/gui/GuiController.h"

namespace game {

// A component beside a WeaponSlot. Its subclasses say what a press on the slot does.
class SlotView : public Component {
 public:
  using Needs = Beside<WeaponSlot>;

  void Init(GuiWeaponFactory& factory, Delegate<int> onPressed);
  game::WeaponSlot& WeaponSlot() const { return *Object().Find<game::WeaponSlot>(); }

 protected:
  virtual void OnSlotPressed(int) {}
  Delegate<int> m_onPressed;
};

// A press opens the weapons that can go into the slot.
class StartScreenSlotView final : public SlotView {
  void OnSlotPressed(int index) override { m_onPressed(index); }
};

// A press only selects the slot, by the toggle on the same object.
class WeaponScreenSlotView final : public SlotView {};

// The player's weapon slots, in a row.
class WeaponSlotsWidget : public GuiController {
 public:
  Event<int> onSlotPressed;

  void UpdateSlots();
  void OnSlotUpgradeButtonPressed(int /*slotIndex*/) { AnimateClose({}); }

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
