#pragma once
#include "game/foundation/BaseGameObject.h"

namespace game {

enum class PageType {
  None,
  Lobby,
  Settings,
  Armory,
  EndBattle,
  LayoutConfig,
  CharacterEditor,
  BattleControls,
  DeathScreen,
  WeaponSelection
};
enum class PageChangePriority { Low, Normal, High, Ultra };
class PageView;

// Pages of a screen, one shown at a time. Pages may hold pages.
class PageModel : public BaseGameObject {
 public:
  static Ref<PageModel> CurrnetRootPage();
  Ref<PageView> CurrentPage() const;
  void OpenPage(PageType, bool writeCurrnetToHistory = true);
  void PreviousPage();
};

class PageView : public PageModel {
 public:
  PageType Type() const;
  virtual void EnablePage();
  virtual void DisablePage();
};

struct PageViewStateChangeData {  // of UIPageStateChanged
  bool IsEnabled = false;
  Ref<PageView> View;
};

}  // namespace game
