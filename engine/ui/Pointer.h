#pragma once
#include <algorithm>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/LastEnabled.h"
#include "engine/input/Input.h"

namespace engine {

class Canvas;

struct UiHit {
  Ref<SceneObject> object;
  Ref<Canvas> canvas;  // none: it is an object of the scene
  float distance = 0;  // of an object of the scene, from the camera's near plane
};

// What one pointer does. There is one such object for each id, which may be kept and read in every frame.
struct PointerEvent {
  int id = 0;  // a finger's number, or −1 for the left mouse button; −2 (right) and −3 (middle) press nothing
  Vec2 position{0}, delta{0}, pressPosition{0}, scroll{0};
  bool dragging = false;
  UiHit hit;                 // first thing under it now
  Ref<SceneObject> pressed;  // who got the press
  Ref<SceneObject> dragged;  // who gets the drag
};

// Whether a finger rests now that moved last at `movedAt`, by Clock::RealNow(). A very short pause is no rest: after a
// flick, the system may report that the finger is lifted only some time after its last move.
bool IsResting(double movedAt);

// Whether a finger drags the object now. Ask this rather than count the events below: a component that is switched off
// isn't told of the end.
bool IsDragged(const SceneObject& object);

// A component gets the events whose interfaces it inherits, while it is enabled; clicks only while no CanvasGroup above
// forbids them. If an object has several such components, all are called, in component order. A receiver may destroy
// itself, close its screen or load a scene.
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
struct PointerDeselect {
  virtual void OnDeselected() = 0;
};

// Turns touches and the mouse into events for what stands on the screen. One module always exists; a component of a
// derived class replaces it while it is enabled. Overrides of OnEnable and OnDisable must call those of this class.
class PointerModule : public LastEnabled<PointerModule> {
 public:
  static PointerModule& Current();

  virtual void Process();                                              // in Phase Input: touches, then the mouse
  virtual UiHit Choose(int id, const std::vector<UiHit>& hits) const;  // the hit that counts; by default the first
  PointerEvent& Pointer(int id);                                       // made when missing
  std::vector<UiHit> HitsAt(Vec2 screenPoint) const;                   // front to back
  bool IsOverUi(int id);
  void PressAgain(int id);  // lets a finger that is down press what lies under it now

  void OnEnable() override;

 private:
  struct Change {
    bool goesDown = false, goesUp = false, isCanceled = false;
  };
  void ProcessMouse(bool isSilent);
  void PointAtNothing(PointerEvent& pointer);
  void Update(PointerEvent& pointer, Vec2 position, Change change);
  void Hover(PointerEvent& pointer, Ref<SceneObject> over);
  void Press(PointerEvent& pointer);
  void Drag(PointerEvent& pointer);
  void Release(PointerEvent& pointer, bool isCanceled);
};

Ref<SceneObject> SelectedObject();
void Select(Ref<SceneObject> object);  // none: nothing is selected

template <class Receiver> bool Receives(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](Component* component) {
    return component->IsActiveAndEnabled() && dynamic_cast<Receiver*>(component);
  });
}

// The nearest object with such a receiver, from this one upwards; only active objects and enabled receivers count.
template <class Receiver> Ref<SceneObject> NearestWith(Ref<SceneObject> from) {
  while (from && !Receives<Receiver>(*from)) from = from->Parent();
  return from;
}

// On a camera: fingers also reach the colliders that it sees, behind all UI.
struct SceneTouches : Component {
  LayerMask layers{~0u};

  static void AddHits(Vec2 screenPoint, std::vector<UiHit>& hits);  // for all cameras with SceneTouches; nearest first

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) { field(Names<&SceneTouches::layers>); }
};

}  // namespace engine
