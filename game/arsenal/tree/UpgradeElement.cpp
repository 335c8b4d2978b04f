/*
 * Draws one progression step as a card and reports taps on it. Init stores the node and settings,
 * chooses the pictures that depend on the kind of step, and then calls UpdateView, which can be
 * repeated whenever progress, equipment or price changes. Taps go to the listeners in the
 * settings, which also decide whether the card can look bright.
 */
#include "game/arsenal/tree/UpgradeElement.h"

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/tree/TierView.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/widgets/effects/GroupEffects.h"
#include "game/meta/weapons/IPlayerEquipment.h"

namespace game {
namespace {

constexpr double DoubleTapSeconds = 0.25;

// Changes only the alpha; the object stays active.
void Show(CanvasGroup& group, bool visible) { group.SetAlpha(visible ? 1 : 0); }

}  // namespace

void UpgradeElement::Init(WeaponProgressNode& node, const Settings& settings) {
  m_node = node;
  // Must come before UpdateView, which reads the editing slot and the `pressed` listener from
  // here.
  m_settings = settings;
  m_toggle->SetGroup(settings.toggleGroup);
  Object().name = ToText(Progress().Id());
  ShowPicture();
  UpdateView(settings.shouldBeActive);
}

void UpgradeElement::ShowPicture() {
  const bool isWeapon = Progress().CanOpenNewWeapon();
  m_loading->SetActive(false);
  SetTierViewVisible(isWeapon);
  m_upgradeIcon->Object().SetActive(!isWeapon);
  m_upgradeIcon->sprite = m_upgradeIconContainer->GetByUpgradeId(Progress().Config().icon);
  m_rowText->text = isWeapon ? "" : ToText(m_node->Step());

  // Without an entry for the weapon, the picture and both names are hidden and their old sprites
  // stay unused.
  const auto* pictures = WeaponsPreviewContainer::Find(Progress().WeaponId());
  m_weaponIcon->Object().SetActive(pictures && pictures->Sprite);
  if (pictures) m_weaponIcon->sprite = pictures->Sprite;
  for (const Ref<Image>& name : {m_nameIcon, m_nameAbovePrice}) {
    name->Object().SetActive(pictures && pictures->SpriteName);
    if (pictures) name->sprite = pictures->SpriteName;
  }
}

void UpgradeElement::SetTierViewVisible(bool visible) { m_tierView->Object().SetActive(visible); }

void UpgradeElement::Select() { m_toggle->Set(true); }

void UpgradeElement::UpdateView(bool shouldBeActive) {
  // Progress() goes through m_node, so nothing below may run once the node is gone.
  if (!m_node) return;
  ShowState();
  ShowActivity(shouldBeActive);
  ShowPrice();
  m_tierView->SetTier(Progress().Config().tier, Progress().Bought());
}

void UpgradeElement::ShowState() {
  const bool isWeapon = Progress().CanOpenNewWeapon(), isFinished = Progress().Finished();
  for (const Ref<Graphic>& graphic : m_nodeOpenedGraphics) graphic->Enable(isFinished);
  for (const Ref<Graphic>& graphic : m_nodeClosedGraphics) graphic->Enable(!isFinished);
  m_baseBackground->overrideSprite = isFinished ? m_openedNodeOverride : nullptr;

  const EquippedWeaponData* equipped = isWeapon ? Equipment().WeaponByRemoteId(Progress().WeaponId()) : nullptr;
  m_isEquippedImage->Object().SetActive(equipped);
  // When choosing for slot 1, a weapon worn in slot 1 gets the special icon, and one worn in slot
  // 2 keeps the usual one.
  const bool isHere = equipped && equipped->Slot == m_settings.editingSlot;
  m_isEquippedImage->overrideSprite = isHere ? m_currentEditingWeaponEquippedIcon : nullptr;

  m_hasAvaliableUpgradesIcon->Object().SetActive(isWeapon && isFinished && m_node->HasAvaliableNestedUpgrades());
  Show(*m_tierAndNameGroup, isWeapon && isFinished);
  // Opened upgrades can't be toggled, whereas weapons stay selectable in any state as long as
  // there is a `pressed` listener.
  m_toggle->interactable = m_settings.pressed && (isWeapon || !Progress().Opened());
}

void UpgradeElement::ShowActivity(bool shouldBeActive) {
  // A card without `pressed` stays transparent even if it should be active, but then the inactive
  // effect is still off.
  const bool isBright = shouldBeActive && m_settings.pressed;
  m_inactiveEffect->Enable(!shouldBeActive);
  m_rootCanvasGroop->SetAlpha(isBright ? 1 : m_inactiveTransparency);
  m_needUpgradeIcon->Object().SetActive(isBright && Progress().CanOpenNewWeapon() && !Progress().AvaliableByParent());
}

void UpgradeElement::ShowPrice() {
  constexpr float AboveName = 0.64f;
  Show(*m_priceView, !Progress().Finished());
  // The weapon shrinks to 0.64 while the price is visible, and returns to full size once the step
  // is finished.
  m_weaponIcon->Object().SetLocalScale(Vec3(Progress().Finished() ? 1 : AboveName));
  m_priceBackground->overrideSprite = Progress().CanBePurchased() ? nullptr : m_unavaliablePriceSprite;
  m_firstPriceIcon->sprite = m_currencyIconContainer->softCurrency;
  m_firstPriceText->text = ToText(Progress().Price().s);
}

void UpgradeElement::OnPointerClick(PointerEvent&) {
  if (Progress().CanOpenNewWeapon() || !Progress().Opened()) m_settings.pressed(*this);
  // Counted even when `pressed` wasn't called, so an opened upgrade still takes double taps.
  CountTap();
}

void UpgradeElement::CountTap() {
  const double now = Clock::RealNow();
  // A tap at 10.0 sets the limit to 10.25; one at 10.2 completes the pair, while one at 10.3
  // starts a new pair. The count returns to 0 after a pair, so a quick third tap is a first tap
  // again.
  m_tapCount = now > m_nextTapMaxTime ? 1 : m_tapCount + 1;
  if (m_tapCount == 1) {
    m_nextTapMaxTime = now + DoubleTapSeconds;
    return;
  }
  m_tapCount = 0;
  m_settings.doublePressed(*this);
}

static const Registered<UpgradeElement> registered;

}  // namespace game
