#include <algorithm>
#include <cmath>

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/GuiController.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/gui/widgets/Icons.h"
#include "game/gui/widgets/scrolling/Carousel.h"
#include "game/gui/widgets/scrolling/SnapScrollManager.h"
#include "game/lobby/preview/Mirror.h"
#include "game/meta/IGameModel.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/screens/market/MarketScreen.h"

namespace game {
namespace {

Ref<Sprite> PictureOfWeapon(int id) {
  const auto* picture = WeaponsPreviewContainer::Find(id);
  return picture ? picture->Sprite : nullptr;
}

// A picture with a number.
class BattlePassContentView : public BaseGameObject {
 public:
  void Setup(Ref<Sprite> sprite, int value) {  // no sprite: the old picture stays
    if (sprite) m_image->sprite = sprite;
    m_value->text = ToText(value);
  }

  static void Fields(auto&& field) { field(Names<&BattlePassContentView::m_image, &BattlePassContentView::m_value>); }

 private:
  Ref<Image> m_image;
  Ref<Text> m_value;
};
const Registered<BattlePassContentView> registeredContent;

// What a step gives: up to three currencies, or one thing.
class BattlePassRewardView : public Component {
 public:
  void Init(const CS_RewardBucket& reward, bool isCollected) {
    m_collected->SetActive(isCollected);
    m_mainGroup->SetAlpha(0);
    m_coinsGroup->SetAlpha(0);
    if (reward.items.empty()) return;
    const CS_ItemTemplate& item = reward.items.front();
    if (item.type_id == ItemType::coin) {
      m_coinsGroup->SetAlpha(1);
      return ShowCoins(item.TryParseCoin().value_or(CS_Coin{}));
    }
    const std::optional<GeneralItemData> data = item.TryParse();
    m_mainGroup->SetAlpha(item.type_id == ItemType::expwpn && !data ? 0 : 1);
    switch (item.type_id) {
      case ItemType::premtime:
        return m_generalView->Setup(IconLoader::GetIcon("bp"), ReadNumber<int>(item.value).value_or(0));
      case ItemType::expwpn:
        if (data) m_generalView->Setup(PictureOfWeapon(data->id), data->value);
        return;
      default: return m_generalView->Setup(IconLoader::GetIcon(item.icon), 1);
    }
  }

  static void Fields(auto&& field) {
    using T = BattlePassRewardView;
    field(Names<&T::m_mainGroup, &T::m_coinsGroup, &T::m_coinsView, &T::m_generalView, &T::m_collected>);
  }

 private:
  struct CoinsViews {
    Ref<BattlePassContentView> HardExp, SoftCoin, HardCoin;
  };
  void ShowCoins(const CS_Coin& coin) {
    const auto show = [](BattlePassContentView& view, int amount, const char* icon) {
      view.Object().SetActive(amount > 0);
      view.Setup(IconLoader::GetIcon(icon), amount);
    };
    show(*m_coinsView.SoftCoin, coin.s, "battery_s");
    show(*m_coinsView.HardCoin, coin.h, "hard_s");
    show(*m_coinsView.HardExp, coin.e, "exp_s");
  }

  Ref<CanvasGroup> m_mainGroup, m_coinsGroup;
  CoinsViews m_coinsView;
  Ref<BattlePassContentView> m_generalView;
  Ref<SceneObject> m_collected;
};
const Registered<BattlePassRewardView> registeredReward;

class BattlePassColumn : public UICanvasGroupBase {
 public:
  void Init(const BattlePassStepModel& step) {
    m_columnLabel->text = ToText(step.Step + 1);
    m_metalReward->Init(step.Reward, step.Collected);
    m_premReward->Init(step.PremReward, step.PremCollected);
  }

  static void Fields(auto&& field) {
    using T = BattlePassColumn;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_metalReward, &T::m_premReward, &T::m_columnLabel>);
  }

 private:
  Ref<BattlePassRewardView> m_metalReward;  // for everybody
  Ref<BattlePassRewardView> m_premReward;   // for owners of the pass
  Ref<Text> m_columnLabel;
};
const Registered<BattlePassColumn> registeredColumn;

// The steps of the season, and what they give.
class BattlePassScreen final : public GuiController {
 public:
  void OpenOffers() { GuiManager().Show<MarketScreen>()->Init(MarketScreen::Category::Offers); }
  void OnStart() override {
    Broadcaster::On<StoreItemsList>() += {this, &BattlePassScreen::ShowOffer};
    ShowOffer();
  }

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    field(Names<&BattlePassScreen::m_offer, &BattlePassScreen::OpenOffers>);
  }

 private:
  // Shows m_offer as long as the market sells the pass, which is until the player owns it.
  void ShowOffer() {
    const auto isPass = [](const CS_ItemTemplate& item) { return item.type_id == ItemType::battlepass; };
    m_offer->SetActive(std::ranges::any_of(Model().ShopItems().Items, [&](const StoreModel& offer) {
      return std::ranges::any_of(offer.Bucket.items, isPass);
    }));
  }

  Ref<SceneObject> m_offer;
};
const Registered<BattlePassScreen> registered;

// Shows which page of the strip one sees.
class BattlePassPageView : public Component {
 public:
  void OnLateFrame() override {
    const float behind = m_strip->Free().x / m_viewport->Size().x;
    const int last = static_cast<int>(std::lround(behind));
    if (std::exchange(m_last, last) != last) m_strip->Object().Find<SnapScrollManager>()->Init(last);
    const auto current = std::lround(m_strip->Position().x * behind);
    m_pageNumbers->text = Format("{0}/{1}", current + 1, last + 1);
  }

  static void Fields(auto&& field) {
    using T = BattlePassPageView;
    field(Names<&T::m_viewport, &T::m_strip, &T::m_pageNumbers>);
  }

 private:
  Ref<UiRect> m_viewport;
  Ref<ScrollView> m_strip;
  Ref<Text> m_pageNumbers;
  int m_last = -1;
};
const Registered<BattlePassPageView> registeredPage;

// The strip of all steps. It opens at the step that the player is at.
class BattlePassView : public BaseGameObject {
 public:
  void OnStart() override {
    const std::vector<BattlePassStepModel>& steps = Model().BattlePass().Steps;
    m_columns.emplace(*m_strip, [](SceneObject& column, const BattlePassStepModel& step) {
      column.Find<BattlePassColumn>()->Init(step);
    });
    m_columns->Init(steps, static_cast<std::size_t>(NextOf(steps) - steps.begin()));
    m_nothing->SetActive(steps.empty());
    ShowNextStep(steps);
    std::vector<CS_ItemTemplate> gifts;
    for (const BattlePassStepModel& step : steps) {
      for (const CS_RewardBucket* reward : {&step.Reward, &step.PremReward})
        std::ranges::copy(reward->items, std::back_inserter(gifts));
    }
    m_mirror->TryOn(gifts);
    Broadcaster::On<BattlePassData>() += {this, &BattlePassView::UpdateColumns};
  }

  static void Fields(auto&& field) {
    using T = BattlePassView;
    field(Names<&T::m_strip, &T::m_nothing, &T::m_mirror, &T::m_nextStep, &T::m_hint>);
  }

 private:
  static std::vector<BattlePassStepModel>::const_iterator NextOf(const std::vector<BattlePassStepModel>& steps) {
    return std::ranges::find_if(steps, [](const auto& step) { return step.Score < step.ScoreNeed; });
  }
  // The steps may change while the screen is open: a player who buys the pass in the market gets more rewards.
  void UpdateColumns(const BattlePassData& pass) {
    m_columns->Replace(pass.Steps);
    ShowNextStep(pass.Steps);
  }
  void ShowNextStep(const std::vector<BattlePassStepModel>& steps) {
    const auto next = NextOf(steps);
    m_nextStep->text =
        next == steps.end() ? "" : Locale::TryGet("pass_progress", next->Step + 1, next->Score, next->ScoreNeed);
    m_hint->SetActive(next != steps.end());
  }

  Ref<CarouselHorizontalScroller> m_strip;
  std::optional<Carousel<BattlePassStepModel>> m_columns;
  Ref<SceneObject> m_nothing, m_hint;  // m_hint tells how one gets to the next step
  Ref<Text> m_nextStep;
  Ref<Mirror> m_mirror;  // its character wears all that the season brings
};
const Registered<BattlePassView> registeredView;

}  // namespace
}  // namespace game
