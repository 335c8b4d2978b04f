#pragma once
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// An element of a wheel. Shows its object's name.
class SnapableScrollViewElement : public Component {
 public:
  int Index() const;
};

// A wheel that always rests on one of its elements.
class SnapableScrollView : public Component {
 public:
  enum class ScrollSelectionDirection { None = -1, Next, Previous };
  Event<SnapableScrollViewElement&, ScrollSelectionDirection> Selected;
  Event<> Clicked;
  void UpdateActiveElementCount(int);
  void ForceResellect();
};

}  // namespace game
