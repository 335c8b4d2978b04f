#include "game/arsenal/slots/WeaponSlot.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/data/IconContainers.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {

void WeaponSlot::Init(GuiWeaponFactory& factory, Delegate<int> slotPressed) {
  m_factory = factory;
  OnSlotPressed += std::move(slotPressed);
  Upgrades().Updated += {this, &WeaponSlot::UpdateWeaponProgress};
  Broadcaster::On<PlayerUpdatedByServer>() +=
      {this, &WeaponSlot::UpdateWeaponProgress};  // the player may have the money for an upgrade now
  UpdateView(false);
}

const EquippedWeaponData& WeaponSlot::EquippedWeapon() const {
  return Equipment().MainWeapons()[static_cast<std::size_t>(m_slotIndexToShow)];
}

void WeaponSlot::UpdateView(bool softUpdate) {
  const EquippedWeaponData& weapon = EquippedWeapon();
  const std::string name = weapon.ServerData.ResourceName(), skin = weapon.SkinId;
  if (name == m_currentWeaponId && skin == m_currentSkinId) {
    if (softUpdate) UpdateSoft();
    return;
  }
  m_currentWeaponId = name;
  m_currentSkinId = skin;
  ShowLoading(true);
  const GuiWeaponFactory::Done done = By(this, [this, name](Ref<SceneObject>) {
    if (name != EquippedWeapon().ServerData.ResourceName()) return;
    ShowLoading(false);
    UpdateSoft();
  });
  // The Preloader has asked for the same model earlier, to draw the slot's picture. It gets the model first, so the
  // picture is there when `done` is called.
  m_factory->GetOrWait(name, done);
  if (const auto* pictures = WeaponsPreviewContainer::Find(name)) m_weaponNameImage->sprite = pictures->SpriteName;
  UpdateWeaponProgress();
}

void WeaponSlot::ShowLoading(bool loading) {
  SetInteractable(!loading);
  m_loadingView->SetActive(loading);
  m_icon->Object().SetActive(!loading);
  m_tierImage->Object().SetActive(!loading);
}

void WeaponSlot::UpdateWeaponProgress() {
  const int weaponId = EquippedWeapon().ServerData.Id();
  m_upgradesCount->text = ToText(OpenedUpgrades(weaponId));
  const Ref<WeaponProgressNode> node = Upgrades().Tree().GetTreeFrom(weaponId);
  m_canUpgrade->SetActive(node && node->HasAvaliableNestedUpgrades());
}

void WeaponSlot::UpdateSoft() {
  const auto tier = static_cast<std::size_t>(EquippedWeapon().ServerData.Tier());
  if (tier >= 1 && tier <= m_tierSprites.size()) {
    m_tierImage->sprite = m_tierSprites[tier - 1];
  } else {
    CinderLog::LogError("Unable to set texture for tier {0}, add sprite to array on {1} object", tier, Object().name);
  }
}

void WeaponSlot::SetInteractable(bool interactable) {
  m_interactable = interactable;
  m_slotGroup->interactable = interactable;
}

void WeaponSlot::SlotPressed() {
  if (m_interactable) OnSlotPressed.Raise(m_slotIndexToShow);
}

static const Registered<WeaponSlot> registered;

}  // namespace game
