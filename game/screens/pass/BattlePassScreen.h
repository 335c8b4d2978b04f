#pragma once
#include <vector>

#include "game/gui/GuiController.h"

namespace engine {
class Text;
class UiRect;
}  // namespace engine

namespace game {

class BattlePassColumn;
class Mirror;

// The steps of the season, and what they give.
class BattlePassScreen final : public GuiController {};

// On which page of the strip one is.
class BattlePassPageView : public Component {
 public:
  void Init();  // once all columns are there
  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = BattlePassPageView;
    field(Names<&T::m_viewport, &T::m_contentWrapper, &T::m_pageNumbers>);
  }

 private:
  int PagesCount() const;
  int CurrentPage() const;
  bool SeesTheEnd() const;

  Ref<engine::UiRect> m_viewport, m_contentWrapper;
  Ref<engine::Text> m_pageNumbers;
  bool m_inited = false;
  int m_maxCountOnPage = 0;
  float m_columnWidth = 0;
};

// The strip.
class BattlePassView : public BaseGameObject {
 public:
  void OnStart() override;

  static void Fields(auto&& field) {
    using T = BattlePassView;
    field(Names<&T::m_contentWrapper, &T::m_columnPrefab, &T::m_pageView, &T::m_nothing, &T::m_mirror>);
  }

 private:
  Routine InstantiateColumns();

  Ref<SceneObject> m_contentWrapper, m_columnPrefab, m_nothing;
  Ref<BattlePassPageView> m_pageView;
  Ref<Mirror> m_mirror;  // wears all that the season brings
};

}  // namespace game
