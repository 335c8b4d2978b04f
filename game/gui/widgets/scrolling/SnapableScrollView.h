#pragma once
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace engine {
class UiRect;
}  // namespace engine

namespace game {

// An element of SnapableScrollView.
class SnapableScrollViewElement : public Component {
 public:
  int Index() const { return Object().SiblingIndex(); }
  void SetAlpha(float alpha);
  void OnSelected() { m_selected.Raise(); }

  static void Fields(auto&& field) { field(Names<&SnapableScrollViewElement::m_selected>); }

 private:
  Event<> m_selected;
};

// An endless list of equally tall elements. It coasts after a flick, and always comes to rest on one of them.
class SnapableScrollView : public Component,
                           public PointerDown,
                           public PointerUp,
                           public PointerBeginDrag,
                           public PointerDrag,
                           public PointerEndDrag {
 public:
  enum class ScrollSelectionDirection { None = -1, Next, Previous };
  Event<Ref<SnapableScrollViewElement>, ScrollSelectionDirection> Selected;  // the element in the middle now
  Event<> Clicked;

  void UpdateActiveElementCount(int count);  // shows `count` elements at once; a single one can't be scrolled
  void ForceResellect();                     // raises Selected again

  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnPointerDown(PointerEvent&) override { m_wantsToClick = true; }
  void OnPointerUp(PointerEvent&) override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;

  static void Fields(auto&& field) {
    using T = SnapableScrollView;
    field(Names<&T::m_content, &T::m_mask, &T::m_cellSize, &T::m_deccelerationSpeed, &T::m_dragSpeed,
                &T::m_minSnapMagnitude, &T::m_vibrate, &T::m_vibrateTimeMS, &T::m_alphaModificator,
                &T::m_alphaThresholdCurve>);
    field(Names<&T::m_clickZone>, Optional);
  }

 private:
  int CalculateIndex() const;
  void SetPosition(int index, bool forceSetPosition);
  Ref<SnapableScrollViewElement> GetByIndex(int index) const;
  bool TrySelect(Ref<SnapableScrollViewElement> element);

  void Coast();
  void FadeElements();
  void UpdateLoop();
  void MoveContent(float by);

  Ref<UiRect> m_content, m_clickZone, m_mask;
  float m_cellSize = 195;
  float m_deccelerationSpeed = 2;    // the higher, the sooner the list stops
  float m_dragSpeed = 2;             // the higher, the farther the list coasts
  float m_minSnapMagnitude = 0.05f;  // below this m_speed the list comes to rest
  bool m_vibrate = true;
  int m_vibrateTimeMS = 10;
  float m_alphaModificator = 0.8f;
  Curve m_alphaThresholdCurve;

  std::vector<Ref<SnapableScrollViewElement>> m_elements;
  Ref<SnapableScrollViewElement> m_selected;
  ScrollSelectionDirection m_currentDirection = ScrollSelectionDirection::Next;
  // How far the finger has just moved up, in units of a screen that is 1280 wide. Fades once the finger has lifted.
  float m_speed = 0;
  float m_target = 0;    // where the content moves to
  double m_movedAt = 0;  // when a finger last moved it
  bool m_isSnapped = false, m_wantsToClick = false, m_scrollEnabled = false;
};

}  // namespace game
