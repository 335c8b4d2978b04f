#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class TopCanvas;
class TouchOutsideHandler;

// Where a bubble stands, seen from its button: at an edge, or at its middle.
enum class TooltipPlace { Top, Right, Bottom, Left, CenterBelow, CenterAbove, CenterLeft, CenterRight, Auto };

// A bubble that explains a button. It stays until its owner destroys it.
class HelpTooltip : public BaseGameObject {
 public:
  bool CloseForbidden = false;  // true: owners should leave it open
  Event<> PositionCorrected;    // the bubble stands inside the canvas now, with room for its tail
  Event<> OnOutsideClick;

  void InitWithText(std::string_view key, float width, Align alignment, TooltipPlace place, TopCanvas& container);
  void InitWithPrefab(const SceneObject& content, TooltipPlace place, TopCanvas& container);
  void UpdatePlace(TooltipPlace place);
  void AddHost(SceneObject& object);  // touches on this object don't count as outside
  Ref<UiRect> Tail() const { return m_tailCurrent; }

  static void Fields(auto&& field) {
    using T = HelpTooltip;
    field(Names<&T::m_fadeSpeed, &T::m_tailTop, &T::m_tailBottom, &T::m_tailLeft, &T::m_tailRight, &T::m_text,
                &T::m_verticalLayoutGroup, &T::m_canvasGroup>);
  }

 private:
  void Init(TooltipPlace place, TopCanvas& container);
  Routine Appear();
  void CorrectPosition();

  float m_fadeSpeed = 10;  // alpha a second
  Ref<UiRect> m_tailTop, m_tailBottom, m_tailLeft, m_tailRight, m_tailCurrent;
  Ref<Text> m_text;
  Ref<LayoutGroup> m_verticalLayoutGroup;
  Ref<CanvasGroup> m_canvasGroup;

  Ref<TopCanvas> m_container;
  Ref<TouchOutsideHandler> m_touchOutsideHandler;
  TooltipPlace m_place = TooltipPlace::Auto;
};

}  // namespace game
