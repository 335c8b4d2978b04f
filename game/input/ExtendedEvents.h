#pragma once
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace game {

// What the game's pointer module tells components besides the engine's pointer events.
struct IClickOutsideHandler {
  virtual void OnClickOutside(PointerEvent&) = 0;  // a later click went to another thing of the scene
};
struct ITouchEndHandler {
  virtual void OnTouchEnd() = 0;  // no button is held any more, wherever the pointer is
};

struct IExtendedInputModule {
  virtual ~IExtendedInputModule() = default;
  virtual void SetClickedObject(Ref<SceneObject>) = 0;    // as if it had been clicked last
  virtual void SetClickableObject(std::string name) = 0;  // only such things of the scene take a press; "": all
  virtual Ref<SceneObject> GetPointerCurrentRaycastObject() const = 0;  // under the pointer
};

}  // namespace game
