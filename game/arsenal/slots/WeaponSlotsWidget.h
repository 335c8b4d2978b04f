#pragma once
#include <vector>

#include "game/arsenal/slots/WeaponSlot.h"
#include "game/gui/GuiController.h"

namespace game {

// Stands beside a WeaponSlot and does what a press on the slot means on its screen.
class SlotView : public Component {
 public:
  using Needs = Beside<WeaponSlot>;

  void Init(GuiWeaponFactory& factory, Delegate<int> onPressed);
  game::WeaponSlot& WeaponSlot() const { return *Object().Find<game::WeaponSlot>(); }

 protected:
  virtual void OnSlotPressed(int) {}
  Delegate<int> m_onPressed;
};

// A press leads to the weapons for that hand.
class StartScreenSlotView final : public SlotView {
  void OnSlotPressed(int index) override { m_onPressed(index); }
};

// A press selects the hand, by the toggle on the same object, and does nothing else.
class WeaponScreenSlotView final : public SlotView {};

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
