#include "game/arsenal/upgrade/WeaponBlock.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/tree/TierView.h"
#include "game/arsenal/upgrade/PaintView.h"
#include "game/arsenal/upgrade/PurchaseErrors.h"
#include "game/arsenal/upgrade/StatsInfoView.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/TheGame.h"
#include "game/gui/widgets/controls/SetInteractable.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

constexpr std::string_view MyGunLabel = "my_gun_label", MyPaintLabel = "paint_label";

}  // namespace

void WeaponBlock::Init(const ServerWeaponContainer& weapon, Listeners listeners) {
  m_listeners = std::move(listeners);
  m_weaponId = weapon.Id();
  m_paintToggle->changed += {this, &WeaponBlock::TogglesChanged};
  m_additionalEquipButton->clicked +=
      {this, [this] { m_listeners.equip(m_selectedNode->WeaponProgressData().WeaponOwner()); }};
  m_paintButton->clicked += {m_paintView.Get(), &PaintView::SaveSkin};
  m_paintView->Chosen += {this, &WeaponBlock::LetApply};
  m_openHideButton->clicked += {this, &WeaponBlock::OnOpenHideClick};
  m_infoToggle->Set(true);
  TogglesChanged(false);
}

void WeaponBlock::UpdateDependency(const ServerWeaponContainer& weapon, Ref<WeaponProgressNode> chosen,
                                   Ref<WeaponProgressNode> root) {
  if (m_weaponId != weapon.Id() || !m_rootUpgardeNode) m_paintView->Init(weapon.Id());
  m_weaponId = weapon.Id();
  m_selectedNode = chosen;
  m_rootUpgardeNode = root;
  const WeaponProgress& step = chosen->WeaponProgressData();
  m_statsInfoView->Init(step.CanOpenNewWeapon() ? weapon.Id() : step.WeaponOwner());
  UpdateWeaponBlock();
}

NodeState WeaponBlock::StateOfChosen() const {
  const WeaponProgress& chosen = m_selectedNode->WeaponProgressData();
  const bool isWeapon = chosen.UpgradeId() == 0;
  if (chosen.WeaponId() == m_rootUpgardeNode->WeaponProgressData().WeaponId() && chosen.Finished())
    return NodeState::Main;
  if (isWeapon && chosen.Bought()) {
    return Equipment().WeaponByRemoteId(chosen.WeaponId()) ? NodeState::Equipped : NodeState::Equippe;
  }
  if (chosen.Opened()) return NodeState::Opened;
  if (!m_selectedNode->AnyParentNodeOpened()) return NodeState::CantBeOpened;
  return isWeapon ? NodeState::Opened : NodeState::CanBeOpened;
}

void WeaponBlock::UpdateWeaponBlock() {
  if (!m_selectedNode || !m_rootUpgardeNode) return;
  const WeaponProgress& chosen = m_selectedNode->WeaponProgressData();
  const bool isOfThisWeapon = !chosen.CanOpenNewWeapon() || m_selectedNode == m_rootUpgardeNode;
  const bool canEquip = isOfThisWeapon && Equipment().CanEquipWeapon(chosen.WeaponOwner());
  const bool isForEquippingOnly = canEquip && StateOfChosen() == NodeState::Main;
  m_additionalEquipButton->Object().SetActive(!m_isPaint && canEquip);
  m_upgradeButton->Object().SetActive(!m_isPaint && !isForEquippingOnly);
  UpdateButton();
  m_statsInfoView->UpdateStatsInfo(chosen);
  ShowHeader();
}

void WeaponBlock::UpdateButton() {
  const NodeState state = StateOfChosen();
  const Delegate<> act = By(this, [this, state] {
    if (!m_selectedNode) return;
    if (state == NodeState::Equippe) return m_listeners.equip(m_selectedNode->WeaponProgressData().WeaponId());
    const Ref<WeaponProgressNode> missing = m_selectedNode->FirstMissing();
    missing ? m_listeners.show(*missing) : m_listeners.purchase(*m_selectedNode);
  });
  const std::string missing = WhatIsMissing(*m_selectedNode);
  if (!missing.empty()) return m_upgradeButton->ShowMissing(missing, act);
  m_upgradeButton->UpdateButton(state, *m_selectedNode, act);
}

void WeaponBlock::ShowHeader() {
  const WeaponProgress& chosen = m_selectedNode->WeaponProgressData();
  const int ofChosen = chosen.CanOpenNewWeapon() ? chosen.WeaponId() : chosen.WeaponOwner();
  const int weaponId = m_isPaint ? m_weaponId : ofChosen;
  const ServerWeaponContainer* weapon = WeaponConfigs().Find(weaponId);
  if (!weapon) return;
  const bool isBought = TheGame::ioc().getClass<IBoughtWeaponStorage>()->IsPurchased(weaponId);
  m_tierView->SetTier(weapon->Tier(), isBought);
  m_headerGraphics->overrideSprite = isBought ? nullptr : m_notPurchasedWeaponBackground;
  const auto* pictures = WeaponsPreviewContainer::Find(weapon->ResourceName());
  if (pictures && pictures->SpriteName) m_weaponNameImage->sprite = pictures->SpriteName;
  m_levelText->text = ToText(OpenedUpgrades(weaponId));
  m_headerText->Enable(isBought);
}

// --- Painting

void WeaponBlock::GoToPaintScreen() { m_paintToggle->Set(true); }

void WeaponBlock::Reopen() {
  m_paintView->Init(m_weaponId);
  TogglesChanged(m_isPaint);
}

void WeaponBlock::TogglesChanged(bool isPaint) {
  m_isPaint = isPaint;
  m_statsInfoView->Object().SetActive(!isPaint);
  m_paintView->Object().SetActive(isPaint);
  m_additionalEquipButton->Object().SetActive(false);
  m_paintButton->Object().SetActive(isPaint);
  m_headerText->text = Locale::TryGet(isPaint ? MyPaintLabel : MyGunLabel);
  m_isOpened = true;
  ShowFolding(true);
  OnStateChanged.Raise(isPaint);
  UpdateWeaponBlock();
}

void WeaponBlock::OnOpenHideClick() {
  m_isOpened = !m_isOpened;
  if (m_isOpened) {
    AnimateOpen({});
    onWidgetShow.Raise();
  } else {
    AnimateClose({});
    onWidgetHide.Raise();
  }
  ShowFolding(m_isOpened);
}

void WeaponBlock::ShowFolding(bool isOpened) {
  m_openHideButton->Object().SetActive(m_isPaint);
  m_openArrowImage->Object().SetActive(!isOpened);
  m_hideArrowImage->Object().SetActive(isOpened);
  m_paintView->Group()->interactable = isOpened;
  LetApply();
}

// Only a weapon that the player owns can be painted, and only with a paint that it doesn't wear yet.
void WeaponBlock::LetApply() {
  const bool isBought = TheGame::ioc().getClass<IBoughtWeaponStorage>()->IsPurchased(m_weaponId);
  SetInteractable(*m_paintButton, isBought && m_isOpened && !m_paintView->IsSaved());
}

static const Registered<WeaponBlock> registered;

}  // namespace game
