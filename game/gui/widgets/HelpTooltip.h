#pragma once
#include <string>
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The bubble of a button that explains itself.
struct HelpTooltip : Component {
  bool CloseForbidden = false;
  Event<> PositionCorrected, OnOutsideClick;
};

class ButtonHelpTooltip : public Component {
 public:
  enum class Place { Top, Right, Bottom, Left, CenterBelow, CenterAbove, CenterLeft, CenterRight, Auto };
  std::string Text;  // a key
  Event<HelpTooltip&> OnTooltipCreated;
  Event<HelpTooltip&, bool> OnTooltipHide;
  void Hide();
  void SetShowTooltipOnLongPress(bool);
};

}  // namespace game
