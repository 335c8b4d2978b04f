#pragma once
#include <optional>

#include "game/arsenal/upgrade/UpgradeButton.h"
#include "game/gui/GuiController.h"

namespace engine {
class Toggle;
}

namespace game {

class PaintView;
class ServerWeaponContainer;
class StatsInfoView;
class TierView;

// Stands beside a weapon's tree. One page describes the chosen step, and buys or equips it. The other page paints the
// weapon, and can be folded away to see the weapon.
class WeaponBlock : public GuiController {
 public:
  struct Listeners {
    Delegate<int> equip;                     // gets the weapon's id
    Delegate<WeaponProgressNode&> purchase;  // gets the step to buy
    Delegate<WeaponProgressNode&> show;      // gets the step that must be bought before the chosen one
  };
  void Init(const ServerWeaponContainer&, Listeners);
  void UpdateDependency(const ServerWeaponContainer&, Ref<WeaponProgressNode> chosen, Ref<WeaponProgressNode> root);
  void UpdateWeaponBlock();
  void GoToPaintScreen();
  void Reopen();  // called when the block's screen is seen again

  Event<bool> OnStateChanged;  // whether the page for painting is open
  Event<> onWidgetShow, onWidgetHide;

  static void Fields(auto&& field) {
    using T = WeaponBlock;
    GuiController::Fields(field);
    field(Names<&T::m_paintToggle, &T::m_infoToggle, &T::m_statsInfoView, &T::m_paintView, &T::m_upgradeButton,
                &T::m_additionalEquipButton, &T::m_paintButton, &T::m_tierView, &T::m_headerGraphics,
                &T::m_notPurchasedWeaponBackground>);
    field(Names<&T::m_weaponNameImage, &T::m_openHideButton, &T::m_openArrowImage, &T::m_hideArrowImage,
                &T::m_levelText, &T::m_headerText>);
  }

 private:
  NodeState StateOfChosen() const;
  void UpdateButton();
  void ShowHeader();
  void TogglesChanged(bool isPaint);
  void OnOpenHideClick();
  void ShowFolding(bool isOpened);
  void LetApply();

  Ref<Toggle> m_paintToggle, m_infoToggle;
  Ref<StatsInfoView> m_statsInfoView;
  Ref<PaintView> m_paintView;
  Ref<UpgradeButton> m_upgradeButton;
  Ref<Button> m_additionalEquipButton, m_paintButton, m_openHideButton;
  Ref<TierView> m_tierView;
  Ref<Image> m_headerGraphics, m_weaponNameImage, m_openArrowImage, m_hideArrowImage;
  Ref<Sprite> m_notPurchasedWeaponBackground;
  Ref<Text> m_levelText, m_headerText;

  Listeners m_listeners;
  Ref<WeaponProgressNode> m_rootUpgardeNode, m_selectedNode;
  int m_weaponId = 0;
  bool m_isOpened = true, m_isPaint = false;
};

}  // namespace game
