#include "game/gui/widgets/PageModel.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/events/Broadcaster.h"

namespace game {
namespace {

Ref<PageModel> root;

}  // namespace

Ref<PageModel> PageModel::CurrnetRootPage() { return root; }

void PageModel::OnCreate() {
  const Ref<SceneObject> parent = Object().Parent();
  if (!parent || !parent->FindInParents<PageModel>()) root = this;
}

void PageModel::OnStart() { StartRoutine(ShowFirstPage()); }

Routine PageModel::ShowFirstPage() {
  co_await frames(2);
  bool isFirst = true;
  for (const Ref<PageView> page : m_pages) {
    if (!page) continue;
    if (isFirst && page->IsOpenOnStart()) {
      isFirst = false;
      OpenPage(page->Type());
    } else {
      page->DisablePage();
    }
  }
}

Ref<PageView> PageModel::Find(PageType type) const {
  const auto page = std::ranges::find_if(m_pages, [type](const Ref<PageView>& p) { return p && p->Type() == type; });
  return page == m_pages.end() ? nullptr : *page;
}

void PageModel::OpenPage(PageType type, bool writeCurrnetToHistory) {
  const Ref<PageView> target = Find(type);
  if (!target || target == m_currentPage) return;
  if (m_currentPage) {
    if (target->PageChangePriority() < m_currentPage->PageChangePriority()) {
      if (!m_pageHistory.empty()) m_pageHistory.pop_back();
      return m_pageHistory.push_back(target);
    }
    const bool isNoted = !m_pageHistory.empty() && m_pageHistory.back() == m_currentPage;
    if (writeCurrnetToHistory && !isNoted) m_pageHistory.push_back(m_currentPage);
  }
  SwitchTo(target);
}

void PageModel::PreviousPage() {
  if (m_pageHistory.empty()) return;
  const Ref<PageView> last = m_pageHistory.back();
  m_pageHistory.pop_back();
  SwitchTo(last);
}

void PageModel::SwitchTo(Ref<PageView> target) {
  if (m_currentPage) m_currentPage->DisablePage();
  m_currentPage = target;
  target->EnablePage();
}

void PageView::EnablePage() {
  Tell(true);
  Object().Find<engine::Canvas>()->Enable(true);
}

void PageView::DisablePage() {
  Tell(false);
  for (const Ref<PageView>& page : Pages()) {
    if (page) page->DisablePage();
  }
  Object().Find<engine::Canvas>()->Enable(false);
}

void PageView::Tell(bool isEnabled) { Broadcaster::Raise(UIPageStateChanged{isEnabled, *this}); }

void PageNavigatorButton::OnCreate() {
  Object().Find<engine::Button>()->clicked += {this, &PageNavigatorButton::OpenPage};
}

void PageNavigatorButton::OpenPage() {
  if (PageModel::CurrnetRootPage()) PageModel::CurrnetRootPage()->OpenPage(m_openPageType);
}

static const Registered<PageModel> registeredModel;
static const Registered<PageView> registeredView;
static const Registered<PageNavigatorButton> registeredButton;

}  // namespace game
