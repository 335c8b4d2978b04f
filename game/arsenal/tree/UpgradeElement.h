#pragma once
#include <vector>

#include "engine/ui/Pointer.h"
#include "game/data/IconContainers.h"
#include "game/meta/weapons/WeaponProgress.h"

namespace engine {
class CanvasGroup;
class Graphic;
class Image;
class Text;
class Toggle;
struct ToggleGroup;
}  // namespace engine

namespace game {

class TierView;
class UIGroupColor;

// A card for one step of the weapons' progression: a weapon, or an upgrade. Node() is null once the server has sent
// another configuration.
class UpgradeElement : public Component, public PointerClick {
 public:
  using Listener = Delegate<UpgradeElement&>;
  struct Settings {
    Ref<ToggleGroup> toggleGroup;
    int row = 0, column = 0;
    int editingSlot = -1;             // the slot that the player chooses a weapon for; -1: none yet
    Listener pressed, doublePressed;  // without `pressed` the card is pale, and takes only double taps
    bool shouldBeActive = true;
  };
  void Init(WeaponProgressNode& node, const Settings&);
  void Select();
  void UpdateView(bool shouldBeActive);
  void SetTierViewVisible(bool);

  Ref<WeaponProgressNode> Node() const { return m_node; }
  const WeaponProgress& Progress() const { return m_node->WeaponProgressData(); }
  int Row() const { return m_settings.row; }
  int Column() const { return m_settings.column; }

  void OnPointerClick(PointerEvent&) override;

  static void Fields(auto&& field) {
    using T = UpgradeElement;
    field(Names<&T::m_openedNodeOverride, &T::m_baseBackground, &T::m_rootCanvasGroop, &T::m_inactiveEffect,
                &T::m_inactiveTransparency, &T::m_nodeOpenedGraphics, &T::m_nodeClosedGraphics>);
    field(Names<&T::m_weaponIcon, &T::m_nameIcon, &T::m_tierAndNameGroup, &T::m_tierView, &T::m_upgradeIcon,
                &T::m_needUpgradeIcon, &T::m_nameAbovePrice, &T::m_priceView, &T::m_priceBackground,
                &T::m_unavaliablePriceSprite, &T::m_firstPriceText, &T::m_firstPriceIcon>);
    field(Names<&T::m_rowText, &T::m_hasAvaliableUpgradesIcon, &T::m_isEquippedImage,
                &T::m_currentEditingWeaponEquippedIcon, &T::m_loading, &T::m_toggle, &T::m_upgradeIconContainer,
                &T::m_currencyIconContainer>);
  }

 private:
  void ShowPicture();
  void ShowState();
  void ShowActivity(bool shouldBeActive);
  void ShowPrice();
  void CountTap();  // the second of a double tap calls `doublePressed`

  Ref<Sprite> m_openedNodeOverride, m_unavaliablePriceSprite, m_currentEditingWeaponEquippedIcon;
  Ref<Image> m_baseBackground, m_weaponIcon, m_nameIcon, m_nameAbovePrice, m_upgradeIcon, m_needUpgradeIcon,
      m_priceBackground, m_firstPriceIcon, m_hasAvaliableUpgradesIcon, m_isEquippedImage;
  Ref<CanvasGroup> m_rootCanvasGroop, m_tierAndNameGroup, m_priceView;
  Ref<UIGroupColor> m_inactiveEffect;
  float m_inactiveTransparency = 0.7f;
  std::vector<Ref<Graphic>> m_nodeOpenedGraphics, m_nodeClosedGraphics;
  Ref<TierView> m_tierView;
  Ref<Text> m_firstPriceText, m_rowText;
  Ref<SceneObject> m_loading;
  Ref<Toggle> m_toggle;
  Ref<UpgradeIconContainer> m_upgradeIconContainer;
  Ref<ResourceIconContainer> m_currencyIconContainer;

  Ref<WeaponProgressNode> m_node;
  Settings m_settings;
  int m_tapCount = 0;
  double m_nextTapMaxTime = 0;  // a tap before this time is the second of a double tap
};

}  // namespace game
