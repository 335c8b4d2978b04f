#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// Beside a horizontal scroll view, and added after it: lets it rest only on whole pages. A swipe or a notch turns one.
class SnapScrollManager : public Component, public PointerBeginDrag, public PointerEndDrag, public PointerScroll {
 public:
  void Init(int countObj);      // how many pages follow the first one
  void SlideScroll(float way);  // the finger's way: to the left (below 0) comes the next page

  void OnBeginDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnPointerScroll(PointerEvent&) override;

 private:
  ScrollView& Scroll() const { return *Object().Find<ScrollView>(); }
  void Turn(float pages);

  float m_diffObj = 0;  // from one page to the next, as a part of the whole way
  float m_currentSliderValue = 0;
  float m_wheel = 0;  // notches that haven't turned a page yet
};

}  // namespace game
