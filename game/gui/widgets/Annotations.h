#pragma once
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Camera;
}

namespace game {

// A mark that follows something in the scene, or points to it from the edge of the screen.
class GenericAnnotation : public BaseGameObject {
 public:
  virtual void SetCameraAndTarget(Ref<SceneObject> target, Ref<Camera>);  // and places it
  bool InScreen() const;

 protected:
  virtual void Place();  // every frame; an override calls it
};

}  // namespace game
