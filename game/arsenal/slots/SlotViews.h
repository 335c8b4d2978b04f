#pragma once
#include "game/arsenal/slots/WeaponSlot.h"

namespace game {

// Beside a WeaponSlot: what a press on it means on its screen.
class SlotView : public Component {
 public:
  using Needs = Beside<WeaponSlot>;

  void Init(GuiWeaponFactory& factory, Delegate<int> onPressed);
  game::WeaponSlot& WeaponSlot() const { return *Object().Find<game::WeaponSlot>(); }

 protected:
  virtual void OnSlotPressed(int) {}
  Delegate<int> m_onPressed;
};

// Leads to the weapons for that hand.
class StartScreenSlotView final : public SlotView {
  void OnSlotPressed(int index) override { m_onPressed(index); }
};

// Is chosen by the toggle that it stands on.
class WeaponScreenSlotView final : public SlotView {};

}  // namespace game
