#pragma once
#include <string>
#include <vector>

#include "engine/ui/Graphic.h"
#include "game/data/IconContainers.h"

namespace engine {
class Text;
struct Button;
struct LayoutSize;
}  // namespace engine

namespace game {

class WeaponProgressNode;

// What one can do with a step of the progression.
enum class NodeState { Main, CantBeOpened, CanBeOpened, Opened, Equippe, Equipped };
enum class WeaponBlockState { Weapon, Upgrade };

// Buys, upgrades or equips: words, price and look follow the chosen step.
class UpgradeButton : public Component {
 public:
  void UpdateButton(NodeState, WeaponProgressNode&, Delegate<> pressed);
  void ShowMissing(std::string what, Delegate<> pressed);  // grey, but a press leads to what must be bought first

  void OnCreate() override;

  struct TextByNodeState {
    game::NodeState NodeState = game::NodeState::Main;
    std::string Text;  // key of the text
  };
  struct TextByType {
    WeaponBlockState state = WeaponBlockState::Weapon;
    std::vector<TextByNodeState> textByNodeState;
  };
  static void Fields(auto&& field) {
    using T = UpgradeButton;
    field(Names<&T::m_upgradeButtonSprite, &T::m_targetGraphics, &T::m_text, &T::m_missingText, &T::m_grayscaleEffects,
                &T::m_priceLayout, &T::m_firstPriceText, &T::m_firstPriceIcon, &T::m_firstPriceLayout,
                &T::m_defaultPriceColor, &T::m_lockedPriceColor>);
    field(Names<&T::m_secondPriceText, &T::m_secondPriceIcon, &T::m_secondPriceLayout, &T::m_currencyIconContainer,
                &T::m_textByType, &T::m_button>);
  }

 private:
  void ShowText(NodeState, WeaponBlockState);
  void ShowPrice(const WeaponProgressNode&);
  void ShowGrey(bool);

  Ref<Sprite> m_upgradeButtonSprite;
  Ref<Image> m_targetGraphics, m_firstPriceIcon, m_secondPriceIcon;
  Ref<engine::Text> m_text, m_missingText, m_firstPriceText, m_secondPriceText;
  std::vector<Ref<UiEffect>> m_grayscaleEffects;
  Ref<LayoutSize> m_priceLayout, m_firstPriceLayout, m_secondPriceLayout;
  Color m_defaultPriceColor, m_lockedPriceColor;
  Ref<ResourceIconContainer> m_currencyIconContainer;
  std::vector<TextByType> m_textByType;
  Ref<Button> m_button;

  Delegate<> m_pressed;
};

}  // namespace game
