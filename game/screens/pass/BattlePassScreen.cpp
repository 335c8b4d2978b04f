#include "game/screens/pass/BattlePassScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/lobby/preview/Mirror.h"
#include "game/meta/IGameModel.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/screens/pass/BattlePassColumn.h"

namespace game {

void BattlePassView::OnStart() { StartRoutine(InstantiateColumns()); }

// A few in each frame; all are seen at once.
Routine BattlePassView::InstantiateColumns() {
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

void BattlePassPageView::Init() {
  const float count = static_cast<float>(m_contentWrapper->Object().Children().size());
  m_columnWidth = count > 0 ? m_contentWrapper->Size().x / count : 0;
  m_maxCountOnPage = m_columnWidth > 0 ? static_cast<int>(std::ceil(m_viewport->Size().x / m_columnWidth)) : 0;
  m_inited = true;
}

void BattlePassPageView::OnLateFrame() {
  m_pageNumbers->Enable(m_inited);
  if (m_inited) m_pageNumbers->text = Format("{0}/{1}", CurrentPage(), PagesCount());
}

int BattlePassPageView::PagesCount() const {
  const int columns = static_cast<int>(m_contentWrapper->Object().Children().size());
  return m_maxCountOnPage > 0 ? (columns + m_maxCountOnPage - 1) / m_maxCountOnPage : 0;
}

int BattlePassPageView::CurrentPage() const {
  if (m_maxCountOnPage == 0) return 0;
  if (SeesTheEnd()) return PagesCount();
  const float pages = m_contentWrapper->AnchoredPosition().x / (m_columnWidth * static_cast<float>(m_maxCountOnPage));
  return std::clamp(std::abs(static_cast<int>(std::floor(pages))), 1, PagesCount());
}

bool BattlePassPageView::SeesTheEnd() const {
  const UiRect* last = RectOf(*m_contentWrapper->Object().Children().back());
  return last->WorldCorners()[2].x <= m_viewport->WorldCorners()[2].x;
}

static const Registered<BattlePassScreen> registered;
static const Registered<BattlePassView> registeredView;
static const Registered<BattlePassPageView> registeredPage;

}  // namespace game
