#pragma once
#include <vector>

#include "engine/core/Scene.h"
#include "engine/input/Input.h"

namespace engine {

class Canvas;

struct UiHit {
  Ref<SceneObject> object;
  Ref<Canvas> canvas;
  float distance = 0;
};                     // canvas: none for a scene object
struct PointerEvent {  // one for each id, for the whole process: it may be kept and read every frame
  int id = 0;          // finger; mouse −1 left, −2 right, −3 middle
  MouseButton button = MouseButton::Left;  // always Left for fingers
  Vec2 position{0}, delta{0}, pressPosition{0}, scroll{0};
  bool dragging = false;
  UiHit hit;                          // first thing under it now
  Ref<SceneObject> pressed, dragged;  // who got the press, who gets the drag
};
// A component receives what it inherits. All of them on the object that was found are called, in component order.
struct PointerEnter {
  virtual void OnPointerEnter(PointerEvent&) = 0;
};
struct PointerExit {
  virtual void OnPointerExit(PointerEvent&) = 0;
};
struct PointerDown {
  virtual void OnPointerDown(PointerEvent&) = 0;
};
struct PointerUp {
  virtual void OnPointerUp(PointerEvent&) = 0;
};
struct PointerClick {
  virtual void OnPointerClick(PointerEvent&) = 0;
};
struct PointerPotentialDrag {
  virtual void OnPotentialDrag(PointerEvent&) = 0;
};
struct PointerBeginDrag {
  virtual void OnBeginDrag(PointerEvent&) = 0;
};
struct PointerDrag {
  virtual void OnDrag(PointerEvent&) = 0;
};
struct PointerEndDrag {
  virtual void OnEndDrag(PointerEvent&) = 0;
};
struct PointerScroll {
  virtual void OnPointerScroll(PointerEvent&) = 0;
};
struct PointerSelect {
  virtual void OnSelected() = 0;
};
struct PointerDeselect {
  virtual void OnDeselected() = 0;
};

class PointerModule : public Component {  // one exists always; a component of a derived class replaces it while enabled
 public:
  static PointerModule& Current();
  virtual void Process();                                              // in Phase Input: touches, then the mouse
  virtual UiHit Choose(int id, const std::vector<UiHit>& hits) const;  // default: the first
  PointerEvent& Pointer(int id);                                       // made when missing
  std::vector<UiHit> HitsAt(Vec2 screenPoint) const;                   // front to back
  bool IsOverUi(int id) const;
};
Ref<SceneObject> SelectedObject();
void Select(Ref<SceneObject>);  // none: nothing
template <class Receiver>
Ref<SceneObject> NearestWith(Ref<SceneObject> from);  // at or above; active and enabled ones only
struct SceneTouches : Component {
  LayerMask layers{~0u};
};  // on a camera: its colliders are hit too, behind all UI

}  // namespace engine
