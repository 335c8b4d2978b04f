#include "game/arsenal/WeaponScreen.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/WeaponUpgradeScreen.h"
#include "game/arsenal/slots/WeaponSlotsWidget.h"
#include "game/arsenal/stage/WeaponRotation.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/widgets/controls/SetInteractable.h"
#include "game/lobby/LobbyFooter.h"
#include "game/meta/server/ServerEvents.h"

namespace game {
void WeaponScreen::Init(const ServerWeaponContainer& weapon, int slotIndex) {
  m_weaponId = weapon.Id();
  m_slotIndex = slotIndex;
  const auto* pictures = WeaponsPreviewContainer::Find(weapon.ResourceName());
  if (pictures && pictures->SpriteName) m_weaponName->sprite = pictures->SpriteName;
  SetMode(ScreenMode::Presentation);
  Object().Find<Animator>()->SetTrigger("ShowPresentation");
}

void WeaponScreen::OnStart() {
  m_equipButton->clicked += {this, [this] { SetMode(ScreenMode::Equip); }};
  m_upgradeButton->clicked += {this, &WeaponScreen::OnUpgradePressed};
  m_equipWeaponButton->clicked += {this, &WeaponScreen::OnEquipWeaponPressed};
  for (const Ref<Toggle>& slot : m_weaponSlots->Object().FindAllInChildren<Toggle>(Which::All)) {
    slot->changed += {this, [this](bool) { UpdateButtons(); }};
  }
  // The weapon can be equipped once the profile has it, which may be after this screen has opened.
  Broadcaster::On<PlayerUpdatedByServer>() += {this, [this] { UpdateButtons(); }};
  UpdateButtons();
}

void WeaponScreen::SetMode(ScreenMode mode) {
  const bool isPresentation = mode == ScreenMode::Presentation;
  m_currentMode = mode;
  for (Component* part : std::initializer_list<Component*>{m_upgradeButton.Get(), m_equipButton.Get(),
                                                           m_newWeaponText.Get(), m_weaponName.Get()}) {
    part->Object().SetActive(isPresentation);
  }
  m_equipWeaponButton->Object().SetActive(!isPresentation);
  const Ref<WeaponRotation> rotation = Object().Find<WeaponRotation>();
  isPresentation ? rotation->WidgetHide() : rotation->WidgetShow();
  isPresentation ? HideSlots() : ShowSlots();
}

void WeaponScreen::HideSlots() {
  if (!m_weaponSlots->Object().IsSetActive()) return;
  m_weaponSlots->AnimateClose([slots = m_weaponSlots] { slots->Object().SetActive(false); });
}

void WeaponScreen::ShowSlots() {
  m_weaponSlots->Object().SetActive(true);
  m_weaponSlots->Object().FindInChildren<ToggleGroup>(Which::All)->SetAllOff();
  m_weaponSlots->AnimateOpen({});
  UpdateButtons();
}

void WeaponScreen::UpdateButtons() {
  const Ref<ToggleGroup> group = m_weaponSlots->Object().FindInChildren<ToggleGroup>(Which::All);
  SetInteractable(*m_equipButton, Equipment().CanEquipWeapon(m_weaponId));
  SetInteractable(*m_equipWeaponButton, !group->On().empty());
}

void WeaponScreen::OnUpgradePressed() {
  const ServerWeaponContainer& weapon = *WeaponConfigs().Find(m_weaponId);
  Close();
  FindController<WeaponView>()->ShowWeapon(weapon, {.slotIndex = m_slotIndex});
}

void WeaponScreen::OnEquipWeaponPressed() {
  const auto chosen = m_weaponSlots->Object().FindInChildren<ToggleGroup>(Which::All)->On();
  if (chosen.empty()) return;
  const int slot = chosen.front()->Object().FindInParents<WeaponSlot>()->SlotIndex();
  if (!Equipment().TryEquipMainWeapon(slot, m_weaponId, {})) return;
  GuiManager().Close<WeaponUpgradeScreen>();  // still open behind this screen, if the weapon was bought there
  Close();
}

void WeaponScreen::OnFrame() {
  const Ref<LobbyFooter> footer = GuiManager().TryGet<LobbyFooter>();
  if (!footer) return;
  footer->SetBackButtonAlpha(m_backButtonAlpha);
  footer->SetHeaderVisible(m_currentMode == ScreenMode::Equip);
}

void WeaponScreen::AnimateClose(Action done) {
  GuiController::AnimateClose([this, done] {
    if (const Ref<LobbyFooter> footer = GuiManager().TryGet<LobbyFooter>()) {
      footer->SetHeaderVisible(true);
      footer->SetBackButtonAlpha(1);
    }
    if (done) done();
  });
}

static const Registered<WeaponScreen> registered;

}  // namespace game
