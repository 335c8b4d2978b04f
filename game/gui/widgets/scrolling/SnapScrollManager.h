#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// Behind a horizontal scroll view on its object: that comes to rest on whole pages. A swipe turns one, and so does the wheel.
class SnapScrollManager : public Component, public PointerBeginDrag, public PointerEndDrag, public PointerScroll {
 public:
  void Init(int countObj);      // pages behind the first one
  void SlideScroll(float way);  // of a finger: to the left comes the next

  void OnBeginDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnPointerScroll(PointerEvent&) override;

 private:
  ScrollView& Scroll() const { return *Object().Find<ScrollView>(); }
  void Turn(float pages);

  float m_diffObj = 0;  // from page to page, as a part of the way
  float m_currentSliderValue = 0;
  float m_wheel = 0;  // notches that haven't turned a page yet
};

}  // namespace game
