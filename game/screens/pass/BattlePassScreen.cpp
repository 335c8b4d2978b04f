#include <algorithm>
#include <cmath>

#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/GuiController.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/lobby/preview/Mirror.h"
#include "game/meta/IGameModel.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/screens/pass/BattlePassColumn.h"

namespace game {
namespace {

// The steps of the season, and what they give.
class BattlePassScreen final : public GuiController {};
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
  void OnStart() override { StartRoutine(InstantiateColumns()); }

  static void Fields(auto&& field) {
    using T = BattlePassView;
    field(Names<&T::m_contentWrapper, &T::m_columnPrefab, &T::m_pageView, &T::m_nothing, &T::m_mirror>);
  }

 private:
  // A few in each frame; all are seen at once.
  Routine InstantiateColumns() {
    constexpr std::size_t PerFrame = 3;
    const std::vector<BattlePassStepModel> steps = Model().BattlePass().Steps;
    m_nothing->SetActive(steps.empty());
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

  Ref<SceneObject> m_contentWrapper, m_columnPrefab, m_nothing;
  Ref<BattlePassPageView> m_pageView;
  Ref<Mirror> m_mirror;  // wears all that the season brings
};
const Registered<BattlePassView> registeredView;

}  // namespace
}  // namespace game
