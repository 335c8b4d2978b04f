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
#include "game/gui/dialogs/BusyToken.h"
#include "game/gui/widgets/Icons.h"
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
  void Setup(Ref<Sprite> sprite, int value) {  // none: the picture stays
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
  Ref<BattlePassRewardView> m_metalReward, m_premReward;  // for everybody; for who has the pass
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
  // The market has it until one owns it.
  void ShowOffer() {
    const auto isPass = [](const CS_ItemTemplate& item) { return item.type_id == ItemType::battlepass; };
    m_offer->SetActive(std::ranges::any_of(Model().ShopItems().Items, [&](const StoreModel& offer) {
      return std::ranges::any_of(offer.Bucket.items, isPass);
    }));
  }

  Ref<SceneObject> m_offer;
};
const Registered<BattlePassScreen> registered;

// On which page of the strip one is.
class BattlePassPageView : public Component {
 public:
  void Init() {  // once all columns are there
    const float count = static_cast<float>(m_contentWrapper->Object().Children().size());
    m_columnWidth = count > 0 ? m_contentWrapper->Size().x / count : 0;
    m_maxCountOnPage = m_columnWidth > 0 ? static_cast<int>(std::ceil(m_viewport->Size().x / m_columnWidth)) : 0;
    m_inited = true;
  }
  void OnLateFrame() override {
    m_pageNumbers->Enable(m_inited);
    if (m_inited) m_pageNumbers->text = Format("{0}/{1}", CurrentPage(), PagesCount());
  }

  static void Fields(auto&& field) {
    using T = BattlePassPageView;
    field(Names<&T::m_viewport, &T::m_contentWrapper, &T::m_pageNumbers>);
  }

 private:
  int PagesCount() const {
    const int columns = static_cast<int>(m_contentWrapper->Object().Children().size());
    return m_maxCountOnPage > 0 ? (columns + m_maxCountOnPage - 1) / m_maxCountOnPage : 0;
  }
  int CurrentPage() const {
    if (m_maxCountOnPage == 0) return 0;
    if (SeesTheEnd()) return PagesCount();
    const float pages = m_contentWrapper->AnchoredPosition().x / (m_columnWidth * static_cast<float>(m_maxCountOnPage));
    return std::clamp(std::abs(static_cast<int>(std::floor(pages))), 1, PagesCount());
  }
  bool SeesTheEnd() const {
    const UiRect* last = RectOf(*m_contentWrapper->Object().Children().back());
    return last->WorldCorners()[2].x <= m_viewport->WorldCorners()[2].x;
  }

  Ref<UiRect> m_viewport, m_contentWrapper;
  Ref<Text> m_pageNumbers;
  bool m_inited = false;
  int m_maxCountOnPage = 0;
  float m_columnWidth = 0;
};
const Registered<BattlePassPageView> registeredPage;

// The strip.
class BattlePassView : public BaseGameObject {
 public:
  void OnStart() override {
    Broadcaster::On<BattlePassData>() += {this, &BattlePassView::UpdateColumns};
    StartRoutine(InstantiateColumns());
  }

  static void Fields(auto&& field) {
    using T = BattlePassView;
    field(Names<&T::m_contentWrapper, &T::m_columnPrefab, &T::m_pageView, &T::m_nothing, &T::m_mirror, &T::m_nextStep>);
  }

 private:
  // A few in each frame; all are seen at once.
  Routine InstantiateColumns() {
    constexpr std::size_t PerFrame = 3;
    const std::vector<BattlePassStepModel> steps = Model().BattlePass().Steps;
    m_nothing->SetActive(steps.empty());
    ShowNextStep(steps);
    const BusyToken busy(Locale::TryGet("loading_text"));
    std::vector<Ref<BattlePassColumn>> columns;
    std::vector<CS_ItemTemplate> gifts;
    for (const BattlePassStepModel& step : steps) {
      columns.push_back(SceneObject::Copy(*m_columnPrefab, {.parent = m_contentWrapper}).Find<BattlePassColumn>());
      columns.back()->Init(step);
      for (const CS_RewardBucket* reward : {&step.Reward, &step.PremReward})
        std::ranges::copy(reward->items, std::back_inserter(gifts));
      columns.back()->SetVisible(false, {.hideCompletely = true});
      if (columns.size() % PerFrame == 1 && columns.size() > 1) co_await nextFrame();
    }
    for (const Ref<BattlePassColumn>& column : columns) column->SetVisible(true);
    m_mirror->TryOn(gifts);
    co_await nextFrame();  // they get their places
    m_pageView->Init();
  }
  // Who buys the pass from here has collected more when he comes back.
  void UpdateColumns(const BattlePassData& pass) {
    const auto columns = m_contentWrapper->FindAllInChildren<BattlePassColumn>();
    for (std::size_t i = 0; i < std::min(columns.size(), pass.Steps.size()); ++i) columns[i]->Init(pass.Steps[i]);
    ShowNextStep(pass.Steps);
  }
  void ShowNextStep(const std::vector<BattlePassStepModel>& steps) {
    const auto next = std::ranges::find_if(steps, [](const auto& step) { return step.Score < step.ScoreNeed; });
    m_nextStep->text =
        next == steps.end() ? "" : Locale::TryGet("pass_progress", next->Step + 1, next->Score, next->ScoreNeed);
  }

  Ref<SceneObject> m_contentWrapper, m_columnPrefab, m_nothing;
  Ref<Text> m_nextStep;
  Ref<BattlePassPageView> m_pageView;
  Ref<Mirror> m_mirror;  // wears all that the season brings
};
const Registered<BattlePassView> registeredView;

}  // namespace
}  // namespace game
