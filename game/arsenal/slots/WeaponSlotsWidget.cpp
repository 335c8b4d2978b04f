#include "game/arsenal/slots/WeaponSlotsWidget.h"

namespace game {

void SlotView::Init(GuiWeaponFactory& factory, Delegate<int> onPressed) {
  m_onPressed = std::move(onPressed);
  WeaponSlot().Init(factory, {this, &SlotView::OnSlotPressed});
}

void WeaponSlotsWidget::OnStart() {
  for (const Ref<SlotView>& view : m_weaponSlotsViews) {
    view->Init(m_weaponFactory, {this, [this](int index) { onSlotPressed.Raise(index); }});
  }
}

void WeaponSlotsWidget::UpdateSlots() {
  for (const Ref<SlotView>& view : m_weaponSlotsViews) view->WeaponSlot().UpdateView(true);
}

static const Registered<StartScreenSlotView> startView;
static const Registered<WeaponScreenSlotView> weaponView;
static const Registered<WeaponSlotsWidget> widget;

}  // namespace game
