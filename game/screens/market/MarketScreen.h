#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/gui/IInventoryScreen.h"
#include "game/meta/server/PendingRequest.h"

namespace engine {
class Toggle;
}

namespace game {

class MarketItemView;
class Mirror;
class SimpleDialog;
struct CS_Coin;
struct ResourceIconContainer;
struct StoreModel;

// What can be had for money.
class MarketScreen final : public InventoryScreen {
 public:
  enum class Category { Offers = 1, Resources = 2, Skins = 3, Weapons = 4 };

  void Init(Category);
  void SelectCategoryManual(Category);  // as if its tab were pressed
  void SelectCategory(int category);    // by the tabs

  static void Fields(auto&& field) {
    using T = MarketScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_itemViewPrefab, &T::m_categories, &T::m_resourceIconContainer, &T::m_nothing, &T::m_mirror,
                &T::SelectCategory>);
  }

 private:
  struct CategoryObjects {
    MarketScreen::Category Category = MarketScreen::Category::Offers;
    Ref<engine::Toggle> Toggle;
    Ref<SceneObject> Parent, ScrollView;  // of the cards; the whole page
  };
  void BuildPage();
  std::vector<Ref<MarketItemView>> Shown() const;  // on the chosen page
  void ShowPage();
  void TryOn(const StoreModel&);
  void Describe(const StoreModel&);
  void OnPurchase(const StoreModel&);
  void Buy(const StoreModel&);
  void OnRefused(const StoreModel&, const std::string& why);
  void ShowPricePopup(const StoreModel&);
  void ShowAmount(SimpleDialog&, const CS_Coin&);

  Ref<SceneObject> m_itemViewPrefab, m_nothing;
  Ref<Mirror> m_mirror;
  std::vector<CategoryObjects> m_categories;
  Ref<ResourceIconContainer> m_resourceIconContainer;

  Category m_category = Category::Offers;
  std::vector<Ref<MarketItemView>> m_items;
  std::optional<PendingRequest> m_purchase;
};

}  // namespace game
