#pragma once
#include "game/input/IInputWrapperController.h"

namespace game {

class PageView;
class UIButtonController;

struct UIBattleControllsContainer : UIControlsContainer {  // the controls of the battle's screen
  Ref<UIButtonController> buttonFire, buttonFire2, buttonMelle, buttonZoom, buttonJump, buttonGrenade;
  Ref<UIButtonController> buttonReload, buttonToggleWeapon, tackle;
  Ref<PageView> battlePage;

  static void Fields(auto&& field) {
    using T = UIBattleControllsContainer;
    UIControlsContainer::Fields(field);
    field(Names<&T::buttonFire, &T::buttonFire2, &T::buttonMelle, &T::buttonZoom, &T::buttonJump, &T::buttonGrenade,
                &T::buttonReload, &T::buttonToggleWeapon, &T::tackle, &T::battlePage>);
  }
};

// Gives the controls of the battle's screen. FindController finds it once that screen is there.
struct IBattleControls {
  virtual ~IBattleControls() = default;
  virtual const UIBattleControllsContainer& Container() const = 0;
};

}  // namespace game
