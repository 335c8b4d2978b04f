#pragma once
#include "engine/ui/Pointer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Base of buttons: a component that is told when fingers go down and up on it.
struct TriggerGameObject : BaseGameObject, PointerDown, PointerUp {};

struct ZoomEventData {
  float Value = 0;
  Vec3 Position{0}, PosDelta{0};
};

// Events for components, besides the engine's pointer events. The game's pointer module raises them; nothing raises
// OnZooming yet.
struct IZoomHandler {
  virtual void OnZooming(const ZoomEventData&) = 0;
};
struct IClickOutsideHandler {
  virtual void OnClickOutside(PointerEvent&) = 0;  // this object was clicked last, and now another one is
};
struct ITouchEndHandler {
  virtual void OnTouchEnd() = 0;  // all mouse buttons are released, wherever the pointer is
};

template <class Handler, class... Data, class... Given>
void Tell(Ref<SceneObject> object, void (Handler::*event)(Data...), Given&&... data) {
  if (!object) return;
  for (const Ref<Handler>& handler : object->FindAll<Handler>()) {
    if (handler) ((*handler).*event)(data...);
  }
}

struct IExtendedInputModule {
  virtual ~IExtendedInputModule() = default;
  virtual void SetClickedObject(Ref<SceneObject>) = 0;    // treats the object as the last one that was clicked
  virtual void SetClickableObject(std::string name) = 0;  // only things whose names contain `name` take a press
  virtual Ref<SceneObject> GetPointerCurrentRaycastObject() const = 0;  // the object under the pointer
};

}  // namespace game
