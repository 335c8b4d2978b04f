#include "game/screens/market/MarketScreen.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/stage/LookView.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/controls/ToggleView.h"
#include "game/lobby/preview/Mirror.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/screens/market/MarketItemView.h"
#include "game/screens/market/StoreItemDescriptionDialog.h"

namespace game {
namespace {

// For a weapon's paint or experience: whether the player owns that weapon. item.value is like "12:500", with the
// weapon's id first.
bool IsForOwnedWeapon(const CS_ItemTemplate& item) {
  const std::optional<int> weapon = ReadNumber<int>(std::string_view(item.value).substr(0, item.value.find(':')));
  return weapon && TheGame::ioc().getClass<IBoughtWeaponStorage>()->IsPurchased(*weapon);
}

bool IsBucketValid(const CS_RewardBucket& bucket) {
  return std::ranges::all_of(bucket.items, [](const CS_ItemTemplate& item) {
    const bool isForWeapon = item.type_id == ItemType::colorwpn || item.type_id == ItemType::expwpn;
    return !isForWeapon || IsForOwnedWeapon(item);
  });
}

bool IsOver(const StoreModel& offer) { return offer.ExpirationTime >= 0 && Clock::Now() > offer.ExpirationTime; }

// Whether the character tries on the offers of this category.
bool IsWorn(MarketScreen::Category category) {
  return category == MarketScreen::Category::Skins || category == MarketScreen::Category::Weapons;
}

struct Paint {
  int weaponId;
  std::string skinId;
};
std::optional<Paint> PaintIn(const CS_RewardBucket& bucket) {
  const CS_ItemTemplate* item = FindBy(bucket.items, ItemType::colorwpn, &CS_ItemTemplate::type_id);
  const std::optional<GeneralItemData> data = item ? item->TryParse() : std::nullopt;
  const auto* skin = data ? FindBy(Model().GameConfig().weaponSkin, data->value, &RemoteSkinConfig::id) : nullptr;
  return skin ? std::optional<Paint>({data->id, skin->sid}) : std::nullopt;
}

// Tells that something was bought and, if that isn't plain, where one finds it.
std::string_view PurchasedText(const CS_RewardBucket& bucket) {
  if (PaintIn(bucket)) return "market_purchased_paint";
  return FindBy(bucket.items, ItemType::skin, &CS_ItemTemplate::type_id) ? "market_purchased_look" : "market_purchased";
}

constexpr std::string_view Platform =
#if defined(__ANDROID__)
    "android_google";
#elif defined(__APPLE__)
    "ios";
#else
    "debug";
#endif

}  // namespace

void MarketScreen::OnCreate() {
  InventoryScreen::OnCreate();
  m_cards.emplace(*m_offers, [this](SceneObject& card, const StoreModel& offer) {
    ShowOffer(*card.Find<MarketItemView>(), offer);
  });
}

void MarketScreen::Init(Category category) {
  Broadcaster::On<StoreItemsList>() += {this, &MarketScreen::BuildPage};
  SelectCategoryManual(category);
}

void MarketScreen::SelectCategoryManual(Category category) {
  const auto* page = FindBy(m_categories, category, &CategoryObjects::Category);
  if (page) page->Toggle->ActivateToggle();
}

void MarketScreen::SelectCategory(int category) {
  m_places[m_category] = m_cards->GetFirstIndex();
  m_category = static_cast<Category>(category);
  m_cards->Init(Offers(), m_places[m_category]);
  TryOnFirst();
}

std::vector<StoreModel> MarketScreen::Offers() const {
  std::vector<StoreModel> offers;
  std::ranges::copy_if(Model().ShopItems().Items, std::back_inserter(offers), [this](const StoreModel& offer) {
    return static_cast<Category>(offer.Category) == m_category && !IsOver(offer) && IsBucketValid(offer.Bucket);
  });
  return offers;
}

void MarketScreen::BuildPage() {
  m_cards->Replace(Offers());
  TryOnFirst();
}

void MarketScreen::ShowOffer(MarketItemView& card, const StoreModel& offer) {
  card.Init(offer);
  card.SetWorn(offer.Cdh_Key == m_tried);
  card.Purchase = {this, &MarketScreen::OnPurchase};
  card.Described = {this, &MarketScreen::Describe};
}

void MarketScreen::TryOnFirst() {
  const std::vector<StoreModel>& shown = m_cards->Data();
  m_nothing->SetActive(shown.empty());
  TryOn(shown.empty() || !IsWorn(m_category) ? StoreModel() : shown.front());
}

void MarketScreen::TryOn(const StoreModel& offer) {
  m_tried = offer.Cdh_Key;
  m_mirror->TryOn(offer.Bucket.items);
  m_cards->UpdateCurrentItems();
}

void MarketScreen::Describe(const StoreModel& offer) {
  if (m_category != Category::Skins) ShowDetails(offer);
  if (IsWorn(m_category)) TryOn(offer);
}

void MarketScreen::ShowDetails(const StoreModel& offer) {
  const auto dialog = GuiManager().Show<StoreItemDescriptionDialog>(DisplayMode::Dialog);
  dialog->Init(offer, {this, [this, offer] { OnPurchase(offer); }});
  if (const std::optional<Paint> paint = PaintIn(offer.Bucket)) {
    const auto look = dialog->ShowLook().Find<LookView>();
    look->Init(paint->weaponId, m_weaponFactory);
    look->UpdateLookView(paint->weaponId, paint->skinId);
  }
}

void MarketScreen::OnPurchase(const StoreModel& offer) {
  if (m_purchase && m_purchase->IsWaiting()) return;
  if (Profile().Resources().CheckHard(offer.Price.h) > 0) return ShowPricePopup(offer);
  const Ref<SimpleDialog> dialog = GuiManager().Show<SimpleDialog>(DisplayMode::Dialog);
  dialog->InitOkDialog(
      {.title = "market_purchase_title", .text = "market_purchase_text", .arguments = {offer.Bucket.desc}});
  ShowAmount(*dialog, offer.Price);
  dialog->OnOkCallback += {this, [this, offer] { Buy(offer); }};
}

void MarketScreen::Buy(const StoreModel& offer) {
  m_purchase.emplace(
      Locale::TryGet("connection_status_purchasing"), Broadcaster::On<PurchaseSuccess>(),
      By(this, [this, offer] { OnBought(offer); }),
      PendingRequest::Refused{this, [this, offer](const CS_ServerError& error) { OnRefused(offer, error.Code); }});
  ClientServerController::Request().BuyItem({.key = offer.Cdh_Key, .platform = std::string(Platform)});
}

// The character goes on wearing what was bought, although that offer has left the list by now.
void MarketScreen::OnBought(const StoreModel& offer) {
  GuiManager().ShowAlert(Locale::TryGet(PurchasedText(offer.Bucket), offer.Bucket.desc));
  if (IsWorn(m_category)) TryOn(offer);
}

void MarketScreen::OnRefused(const StoreModel& offer, const std::string& why) {
  if (why == "err_nomoney") return ShowPricePopup(offer);
  GuiManager()
      .Show<SimpleDialog>(DisplayMode::Dialog)
      ->InitOkDialog(
          {.title = "market_error_title", .text = "market_error_text", .arguments = {offer.Bucket.desc, why}});
}

void MarketScreen::ShowPricePopup(const StoreModel& offer) {
  const Ref<SimpleDialog> dialog = GuiManager().Show<SimpleDialog>(DisplayMode::Dialog);
  dialog->InitOkDialog({.text = "market_no_money", .arguments = {offer.Bucket.desc}});
  dialog->SetNormalizedSize(0.7f, 1);
  const auto [soft, hard] = Profile().Resources().CheckPrice(offer.Price);
  ShowAmount(*dialog, {.s = soft, .h = hard});
}

// The dialog has room for one amount: that of hard currency or, if that is 0, of soft currency.
void MarketScreen::ShowAmount(SimpleDialog& dialog, const CS_Coin& amount) {
  const bool isSoft = amount.h == 0 && amount.s > 0;
  dialog.SetResourcesView(isSoft ? m_resourceIconContainer->softCurrency : m_resourceIconContainer->hardCurrency,
                          isSoft ? amount.s : amount.h);
}

static const Registered<MarketScreen> registered;

}  // namespace game
