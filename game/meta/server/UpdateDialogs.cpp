#include "game/meta/server/UpdateDialogs.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/dialogs/SimpleDialog.h"

namespace game {
namespace {

// How the store's address may begin. It is checked because it comes from downloaded texts, and the system opens any
// address that it is given.
constexpr std::string_view StoreSchemes[] = {"https://", "http://", "market://"};

void OpenStore() {
  const std::string address = Locale::TryGet("android_update_url");
  const bool isStore = std::ranges::any_of(StoreSchemes, [&](auto scheme) { return address.starts_with(scheme); });
  if (!isStore) return CinderLog::LogError("android_update_url is no address of a store: {0}", address);
  Device::Current().Open(address);
}

Ref<SimpleDialog> ShowDialog() {
  const Ref<IGuiManager> guiManager = TheGame::ioc().getClass<IGuiManager>();
  const Ref<SimpleDialog> dialog = guiManager ? guiManager->Show<SimpleDialog>() : nullptr;
  if (dialog) dialog->IsOfSystem = true;
  return dialog;
}

}  // namespace

void OfferUpdate(Delegate<> onNo) {
  const Ref<SimpleDialog> dialog = ShowDialog();
  if (!dialog) return onNo();
  dialog->InitYesNoDialog({.title = "error_title", .text = "can_update_text"});
  // Closing the dialog without Yes means no, else the player would be left with the loading picture.
  const auto wantsStore = std::make_shared<bool>(false);
  dialog->OnYesCallback += [wantsStore] { *wantsStore = true; };
  dialog->OnCloseCallback += [wantsStore, onNo] {
    if (!*wantsStore) return onNo();
    OpenStore();
    OfferUpdate(onNo);
  };
}

void DemandUpdate() {
  const Ref<SimpleDialog> dialog = ShowDialog();
  if (!dialog) return;
  dialog->InitOkDialog({.title = "error_title", .text = "must_update_text", .okText = "error_ok_button"});
  dialog->OnOkCallback += OpenStore;
  dialog->OnCloseCallback += DemandUpdate;  // asks again: the old version can't play on
}

}  // namespace game
