#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// Beside a scroll view whose content is a little higher than the view: a swipe up or down scrolls all the way.
class ScrollSwipeControl : public Component, public PointerBeginDrag, public PointerDrag {
 public:
  ScrollView& Scroll() const { return *m_scrollToObserve; }
  void SetTargetVerticalNormalizedPosition(float position);  // 0 bottom, 1 top; it glides there

  void OnEnable() override;
  void OnFrame() override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;

  static void Fields(auto&& field) {
    using T = ScrollSwipeControl;
    field(Names<&T::m_scrollToObserve, &T::m_dragThreshold, &T::m_swipeSpeed>);
  }

 private:
  Ref<ScrollView> m_scrollToObserve;
  float m_dragThreshold = 0, m_swipeSpeed = 10;
  Vec2 m_dragStartPosition{0};
  float m_targetValue = 1;
};

}  // namespace game
