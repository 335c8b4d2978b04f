#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/arsenal/GuiWeaponFactory.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/widgets/scrolling/Carousel.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/PendingRequest.h"

namespace game {

class MarketItemView;
class Mirror;
class SimpleDialog;
class ToggleView;
struct CS_Coin;
struct ResourceIconContainer;

// What can be had for money.
class MarketScreen final : public InventoryScreen {
 public:
  enum class Category { Offers = 1, Resources = 2, Skins = 3, Weapons = 4 };

  void Init(Category);
  void SelectCategoryManual(Category);  // as if its tab were pressed
  void SelectCategory(int category);    // called by the tabs

  void OnCreate() override;
  static void Fields(auto&& field) {
    using T = MarketScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_offers, &T::m_categories, &T::m_resourceIconContainer, &T::m_nothing, &T::m_mirror,
                &T::SelectCategory>);
  }

 private:
  struct CategoryObjects {
    MarketScreen::Category Category = MarketScreen::Category::Offers;
    Ref<ToggleView> Toggle;
  };
  std::vector<StoreModel> Offers() const;  // of the chosen page
  void BuildPage();
  void ShowOffer(MarketItemView&, const StoreModel&);
  void TryOnFirst();
  void TryOn(const StoreModel&);
  void Describe(const StoreModel&);
  void ShowDetails(const StoreModel&);
  void OnPurchase(const StoreModel&);
  void Buy(const StoreModel&);
  void OnBought(const StoreModel&);
  void OnRefused(const StoreModel&, const std::string& why);
  void ShowPricePopup(const StoreModel&);
  void ShowAmount(SimpleDialog&, const CS_Coin&);

  Ref<CarouselHorizontalScroller> m_offers;
  Ref<SceneObject> m_nothing;
  Ref<Mirror> m_mirror;
  std::vector<CategoryObjects> m_categories;
  Ref<ResourceIconContainer> m_resourceIconContainer;

  Category m_category = Category::Offers;
  std::optional<Carousel<StoreModel>> m_cards;
  std::map<Category, std::size_t> m_places;  // the first offer in view when the player left that page
  std::string m_tried;                       // key of the offer that the character wears
  std::optional<PendingRequest> m_purchase;
  GuiWeaponFactory m_weaponFactory;
};

}  // namespace game
