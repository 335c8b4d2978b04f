#pragma once
#include <string>

#include "game/gui/widgets/tooltips/HelpTooltip.h"

namespace game {

// Beside a button: a press opens a bubble about the button, which stays until a listener of OnTooltipHide calls Hide.
class ButtonHelpTooltip : public Component {
 public:
  enum class Type { Text, Prefab };
  std::string Text;  // the text's key
  Event<HelpTooltip&> OnTooltipCreated;
  Event<HelpTooltip&, bool> OnTooltipHide;  // true: the button was pressed again; false: a touch beside the bubble

  void OnButtonClick();
  void Hide();
  void SetShowTooltipOnLongPress(bool);
  Ref<HelpTooltip> ToolTip() const { return m_tooltip; }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    using T = ButtonHelpTooltip;
    field(Names<&T::Text, &T::m_showTooltipOnLongPress, &T::m_type, &T::m_place, &T::m_textWidth, &T::m_textAnchor,
                &T::m_offset, &T::m_minRequiredVerticalSpace>);
    field(Names<&T::m_prefab>, Optional);
  }

 private:
  Event<>* Trigger() const;  // the button's event that opens the bubble; null: the button has no long press
  TooltipPlace CurrentPlace() const;
  void SetTooltipPosition();

  bool m_showTooltipOnLongPress = false;
  Type m_type = Type::Text;
  TooltipPlace m_place = TooltipPlace::Auto;
  float m_textWidth = 460;
  Align m_textAnchor = Align::Center;
  Ref<SceneObject> m_prefab;
  Vec2 m_offset{0};
  float m_minRequiredVerticalSpace = 0;  // canvas units that a bubble below the button needs

  Ref<HelpTooltip> m_tooltip;
  bool m_isMirrored = false;  // true: the bubble had no room on the side that was set, and changed sides
};

}  // namespace game
