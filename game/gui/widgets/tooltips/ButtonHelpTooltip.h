#pragma once
#include <string>
#include <string_view>

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/foundation/Game.h"

namespace game {

// A bubble below a button. It stays inside the picture; its tail stays at the button.
class HelpTooltip : public Component {
 public:
  void Show(std::string_view key, const UiRect& button);

  static void Fields(auto&& field) {
    field(Names<&HelpTooltip::m_text, &HelpTooltip::m_tail, &HelpTooltip::m_canvasGroup>);
  }

 private:
  Routine Appear();

  Ref<Text> m_text;
  Ref<UiRect> m_tail;
  Ref<CanvasGroup> m_canvasGroup;
};

// Beside a button: a press opens a bubble that explains it. The next one or a touch elsewhere closes it.
class ButtonHelpTooltip : public Component {
 public:
  std::string Text;  // a key

  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

  static void Fields(auto&& field) { field(Names<&ButtonHelpTooltip::Text>); }

 private:
  void OnButtonClick();
  void Hide();

  Ref<SceneObject> m_tooltip;
};

}  // namespace game
