#include "game/arsenal/ChangeMainWeaponDialog.h"

namespace game {

void ChangeMainWeaponDialog::Init(int weaponId, Delegate<> equipped) {
  m_weaponId = weaponId;
  m_equipped = std::move(equipped);
  for (const Ref<WeaponSlot>& slot : m_weaponSlots) {
    slot->Init(m_weaponFactory, {this, &ChangeMainWeaponDialog::OnSlotPressed});
  }
}

// The dialog stays open if the weapon can't be equipped.
void ChangeMainWeaponDialog::OnSlotPressed(int slot) {
  if (!Equipment().TryEquipMainWeapon(slot, m_weaponId, {})) return;
  Close();
  m_equipped();
}

static const Registered<ChangeMainWeaponDialog> registered;

}  // namespace game
