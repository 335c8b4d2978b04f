#include "game/arsenal/upgrade/PurchaseErrors.h"

#include <algorithm>

#include "game/data/texts/Locale.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

using Item = const WeaponProgress*;  // null: the server has named an unknown item

// The name that the player reads: "Hornet", or "Ranger, Damage 1".
std::string NameOf(const WeaponProgressNode& node) {
  const WeaponProgress& item = node.WeaponProgressData();
  const auto* pictures = WeaponsPreviewContainer::Find(item.WeaponOwner());
  const std::string title = pictures ? pictures->Title : "";
  if (item.CanOpenNewWeapon()) return title;
  return Format("{0}, {1} {2}", title, Locale::TryGet("ui_" + item.Config().icon), node.Step());
}

void ShowMissingMoney(IGuiManager& gui, Item item, const ResourceIconContainer& icons) {
  const PlayerResources& resources = Profile().Resources();
  const Ref<SimpleDialog> dialog = gui.Show<SimpleDialog>(game::DisplayMode::Dialog);
  dialog->InitOkDialog({.title = "", .text = "need_more_resources_from_battle", .okText = "to_battle"});
  dialog->SetNormalizedSize(0.7f, 1).SetResourcesView(icons.softCurrency,
                                                      item ? resources.CheckSoft(item->Price().s) : 0);
  dialog->OnOkCallback += [] { Matches().TryStart(); };
}

void ShowReason(IGuiManager& gui, Item item, std::string_view reason) {
  const auto* node =
      FindBy(Upgrades().Tree().AllNodes(), item, [](const auto* one) { return &one->WeaponProgressData(); });
  if (!node) return;
  const Ref<WeaponProgressNode> missing = (*node)->FirstMissing();
  gui.Show<SimpleDialog>(game::DisplayMode::Dialog)
      ->InitOkDialog({.title = "purchase_error_title",
                      .text = "unable_to_purchase_reason",
                      .arguments = {NameOf(**node), missing ? Locale::TryGet("buy_before", NameOf(*missing))
                                                            : Locale::TryGet(reason)}});
}

void ShowNeededLevel(IGuiManager& gui, Item item) {
  const ServerWeaponContainer* weapon = item ? WeaponConfigs().Find(item->WeaponId()) : nullptr;
  if (!weapon) return;
  gui.Show<SimpleDialog>(game::DisplayMode::Dialog)
      ->InitOkDialog({.title = "purchase_error_title",
                      .text = "level_required_to_purchase",
                      .arguments = {ToText(weapon->Tier())}});
}

}  // namespace

std::string WhatIsMissing(const WeaponProgressNode& node) {
  const WeaponProgress& item = node.WeaponProgressData();
  if (item.Finished()) return "";
  const Ref<WeaponProgressNode> first = node.FirstMissing();
  if (first) return Locale::TryGet("buy_first", NameOf(*first), first->WeaponProgressData().Price().s);
  return item.AvaliableForPurchase() ? "" : Locale::TryGet("buy_from_level", item.Config().tier);
}

void ShowPurchaseError(IGuiManager& gui, const CS_ServerError& error, const ResourceIconContainer& icons) {
  const auto* found = FindBy(Upgrades().WeaponProgress(), error.IntValue, [](const auto& node) { return node->Id(); });
  const Item item = found ? found->Get() : nullptr;
  if (error.Code == "err_nomoney") ShowMissingMoney(gui, item, icons);
  if (error.Code == "err_upg_wpn_none") ShowReason(gui, item, "need_previous_item");
  if (error.Code == "err_upg_wpn_have") ShowReason(gui, item, "already_purchased");
  if (error.Code == "err_nolevel") ShowNeededLevel(gui, item);
}

}  // namespace game
