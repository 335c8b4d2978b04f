#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// Lets the horizontal scroll view beside it rest only on whole pages. A swipe or a notch of the wheel turns one page.
// Templates list it after the scroll view: turning a page has to replace the movement that the scroll view has begun.
class SnapScrollManager : public Component, public PointerBeginDrag, public PointerEndDrag, public PointerScroll {
 public:
  void Init(int countObj);      // how many pages follow the first one
  void SlideScroll(float way);  // below 0, as by a swipe to the left: turns to the next page

  void OnBeginDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnPointerScroll(PointerEvent&) override;

 private:
  ScrollView& Scroll() const { return *Object().Find<ScrollView>(); }
  void Turn(float pages);

  float m_diffObj = 0;  // how much the scroll position, 0 to 1, grows with each page
  float m_currentSliderValue = 0;
  float m_wheel = 0;  // notches that haven't turned a page yet
};

}  // namespace game
