#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/gui/widgets/PageType.h"

namespace game {

enum class PageChangePriority { Low, Normal, High, Ultra };
class PageView;

// Pages of a screen, one shown at a time. Pages may hold pages.
class PageModel : public BaseGameObject {
 public:
  static Ref<PageModel> CurrnetRootPage();  // the newest one that isn't inside another
  Ref<PageView> CurrentPage() const { return m_currentPage; }
  // If the page has a lower priority than the current one, it doesn't open now, but with the next PreviousPage().
  void OpenPage(PageType, bool writeCurrnetToHistory = true);
  void PreviousPage();

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&PageModel::m_pages, &PageModel::PreviousPage>); }

 protected:
  const std::vector<Ref<PageView>>& Pages() const { return m_pages; }

 private:
  Ref<PageView> Find(PageType) const;
  void SwitchTo(Ref<PageView>);
  Routine ShowFirstPage();

  std::vector<Ref<PageView>> m_pages;
  Ref<PageView> m_currentPage;
  std::vector<Ref<PageView>> m_pageHistory;
};

// A page. Hiding it only switches its canvas off; its objects stay active.
class PageView : public PageModel {
 public:
  PageType Type() const { return m_typePage; }
  game::PageChangePriority PageChangePriority() const { return m_changePriority; }
  bool IsOpenOnStart() const { return m_isOpenOnStart; }
  virtual void EnablePage();
  virtual void DisablePage();  // hides the pages inside it, too

  static void Fields(auto&& field) {
    PageModel::Fields(field);
    field(Names<&PageView::m_changePriority, &PageView::m_typePage, &PageView::m_isOpenOnStart>);
  }

 private:
  void Tell(bool isEnabled);

  game::PageChangePriority m_changePriority = game::PageChangePriority::Normal;
  PageType m_typePage = PageType::None;
  bool m_isOpenOnStart = false;
};

struct UIPageStateChanged {  // raised on the broadcaster
  const bool& isShown;
  PageView& page;
};

// Makes the button beside it open a page of CurrnetRootPage().
class PageNavigatorButton : public Component {
 public:
  void OpenPage();
  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&PageNavigatorButton::m_openPageType>); }

 private:
  PageType m_openPageType = PageType::None;
};

}  // namespace game
