#include "game/arsenal/WeaponUpgradeScreen.h"

#include <algorithm>

#include "engine/ui/Widgets.h"
#include "game/arsenal/ChangeMainWeaponDialog.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/arsenal/stage/WeaponRotation.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/arsenal/tree/UpgradeTreeBuilder.h"
#include "game/arsenal/upgrade/PurchaseErrors.h"
#include "game/arsenal/upgrade/WeaponBlock.h"
#include "game/data/texts/Locale.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/services/StatisticSystem.h"

namespace game {
namespace {

// The next upgrade is selected only after this time, so that a double tap doesn't buy that one, too.
constexpr float SecondsToLookAtPurchase = 0.4f;

template <class T> void Report(const WeaponProgress& item, int id) {
  auto event = StatisticSystem::CreateEvent<T>();
  if (!event) return;
  event->ItemID = ToText(id);
  event->currencySoftSpent = item.Price().s;
  event->currencyHardSpent = item.Price().h;
  StatisticSystem::SendEvent(*event);
}

bool CanBeNext(const UpgradeElement& element) {
  const WeaponProgress& progress = element.Progress();
  return !progress.Finished() && element.Node()->AnyParentNodeOpened() && progress.AvaliableForPurchase();
}

}  // namespace

void WeaponUpgradeScreen::Init(const ServerWeaponContainer& weapon, int slotIndex) {
  m_slotIndex = slotIndex;
  m_weaponBlockView->OnStateChanged += {this, &WeaponUpgradeScreen::OnPaintChanged};
  m_weaponBlockView->Init(weapon, {.equip = {this, &WeaponUpgradeScreen::OnEquipButtonPressed},
                                   .purchase = {this, &WeaponUpgradeScreen::OnPurchaseRequest},
                                   .show = {this, &WeaponUpgradeScreen::ShowNode}});
  BuildTree(weapon.Id());
  ListenToServer();
}

void WeaponUpgradeScreen::ListenToServer() {
  Broadcaster::On<PlayerUpdatedByServer>() += {this, [this] { UpdateScreenView(); }};
  Upgrades().Updated += {this, &WeaponUpgradeScreen::UpdateScreenView};
}

// When the screen is seen again, puts its weapon back on the stage, and shows paints that the player has got meanwhile.
void WeaponUpgradeScreen::OnHide(bool hidden) {
  if (hidden) return;
  StageWeapon();
  m_weaponBlockView->Reopen();
}

// The weapon stands behind its tree of upgrades, and is seen only while the page for painting is open.
void WeaponUpgradeScreen::StageWeapon() {
  const Ref<WeaponView> view = FindController<WeaponView>();
  if (!view) return;
  view->PutOnStage(*WeaponConfigs().Find(m_weaponId), /*isNew=*/false);
  view->WeaponVisible(false);
  Object().Find<WeaponRotation>()->WidgetShow();
}

void WeaponUpgradeScreen::OnPaintChanged(bool isPaint) {
  m_targetScroll->Object().SetActive(!isPaint);
  m_backImg->Object().SetActive(!isPaint);
  if (const Ref<WeaponView> view = FindController<WeaponView>()) view->WeaponVisible(isPaint);
}

// --- The tree

void WeaponUpgradeScreen::BuildTree(int weaponId) {
  const Ref<WeaponProgressNode> node = Upgrades().Tree().GetTreeFrom(weaponId);
  if (!node) return;
  m_weaponId = weaponId;
  StageWeapon();
  m_rootElement = m_treeBuilder->Build(*node, {.editingSlot = m_slotIndex,
                                               .pressed = {this, &WeaponUpgradeScreen::OnNodePressed},
                                               .doublePressed = {this, &WeaponUpgradeScreen::OnNodeDoubleClick}});
  MoveTo(*m_rootElement);
}

void WeaponUpgradeScreen::UpdateScreenView() {
  if (!m_rootElement) return;
  if (!m_rootElement->Node()) return BuildTree(m_weaponId);  // the server has sent another progression
  m_weaponBlockView->UpdateWeaponBlock();
  m_treeBuilder->UpdateNodes();
}

void WeaponUpgradeScreen::MoveTo(UpgradeElement& element) {
  element.Select();
  OnNodePressed(element);
  constexpr int InSight = 3;  // columns that are seen without scrolling
  const float column = static_cast<float>(element.Column()) / static_cast<float>(m_treeBuilder->ColumnCount());
  m_targetScroll->SetPosition({element.Column() < InSight ? 0 : std::min(column + 0.1f, 1.0f), 0});
}

void WeaponUpgradeScreen::OnNodePressed(UpgradeElement& element) {
  m_selectedElement = element;
  m_weaponBlockView->UpdateDependency(*WeaponConfigs().Find(m_weaponId), element.Node(), m_rootElement->Node());
}

void WeaponUpgradeScreen::OnNodeDoubleClick(UpgradeElement& element) {
  const int weaponId = element.Progress().WeaponId();
  if (weaponId == 0) return;
  if (weaponId == m_weaponId) return m_weaponBlockView->GoToPaintScreen();
  // The pressed element belongs to the old tree, so that tree must outlive the press.
  if (WeaponConfigs().Find(weaponId)) OnNextFrame([this, weaponId] { BuildTree(weaponId); });
}

// After an upgrade was bought: selects a step that can be bought now, if possible in the same row.
void WeaponUpgradeScreen::PeekNextNode() {
  if (!m_selectedElement || m_selectedElement->Progress().CanOpenNewWeapon()) return;
  if (const Ref<UpgradeElement> next = m_treeBuilder->FindNext(*m_selectedElement, CanBeNext)) return MoveTo(*next);
}

// Selects a step in this tree or, if it isn't there, in the tree of its own weapon.
void WeaponUpgradeScreen::ShowNode(WeaponProgressNode& node) {
  const int id = node.WeaponProgressData().Id();
  if (!m_treeBuilder->Find(id)) BuildTree(node.WeaponProgressData().WeaponOwner());
  if (const Ref<UpgradeElement> element = m_treeBuilder->Find(id)) MoveTo(*element);
}

// --- Buying

void WeaponUpgradeScreen::OnPurchaseRequest(WeaponProgressNode& node) {
  const WeaponProgress& item = node.WeaponProgressData();
  if (item.Finished() || (m_purchase && m_purchase->IsWaiting())) return;
  const PendingRequest::Refused refused = By(this, [this](const CS_ServerError& error) {
    UpdateScreenView();
    ShowPurchaseError(GuiManager(), error, *m_resourceIconContainer);
  });
  const Ref<const WeaponProgress> bought = item;
  if (item.CanOpenNewWeapon()) {
    m_purchase.emplace(Locale::TryGet("connection_status_purchasing"), Broadcaster::On<WeaponPurchaseSuccess>(),
                       Delegate<>{this, [this, bought] { OnWeaponBought(*bought); }}, refused);
    item.TryBuyWeapon();
  } else {
    m_purchase.emplace(Locale::TryGet("connection_status_upgrading"), Broadcaster::On<WeaponUpgadePurchaseSuccess>(),
                       Delegate<>{this, [this, bought] { OnUpgradeBought(*bought); }}, refused);
    item.TryRecieveUpgrade();
  }
}

void WeaponUpgradeScreen::OnWeaponBought(const WeaponProgress& item) {
  Report<ItemPurchaseEvent>(item, item.WeaponId());
  const Ref<WeaponView> view = FindController<WeaponView>();
  if (view) view->ShowWeapon(*WeaponConfigs().Find(item.WeaponId()), {.isNewWeapon = true, .slotIndex = m_slotIndex});
}

void WeaponUpgradeScreen::OnUpgradeBought(const WeaponProgress& item) {
  Report<ItemUpgradeEvent>(item, item.Id());
  UpdateScreenView();
  Call(SecondsToLookAtPurchase, [this] { PeekNextNode(); });
}

// --- Equipping

void WeaponUpgradeScreen::OnEquipButtonPressed(int weaponId) {
  if (m_slotIndex == WeaponArsenalScreen::NoSlot) {
    const Ref<ChangeMainWeaponDialog> dialog = GuiManager().Show<ChangeMainWeaponDialog>(game::DisplayMode::Dialog);
    return dialog->Init(weaponId, {this, [this] { Close(); }});
  }
  if (m_equipping && m_equipping->IsWaiting()) return;
  m_equipping.emplace(Locale::TryGet("connection_status_equipping"), Broadcaster::On<PlayerUpdatedByServer>(),
                      Delegate<>(),
                      PendingRequest::Refused{this, [this](const CS_ServerError&) { OnEquipAnswered(false); }});
  Equipment().TryEquipMainWeapon(m_slotIndex, weaponId, {}, {this, &WeaponUpgradeScreen::OnEquipAnswered});
}

void WeaponUpgradeScreen::OnEquipAnswered(bool isEquipped) {
  m_equipping.reset();
  UpdateScreenView();
  if (!isEquipped) {
    GuiManager()
        .Show<SimpleDialog>(game::DisplayMode::Dialog)
        ->InitOkDialog({.title = "weapon_equiping_status_title", .text = "weapon_equiping_status_unable_to_equip"});
    return;
  }
  GuiManager().Close<WeaponArsenalScreen>();
  Close();
  GuiManager().ShowMessage(Locale::TryGet("weapon_equiping_status_equipped"));
}

static const Registered<WeaponUpgradeScreen> registered;

}  // namespace game
