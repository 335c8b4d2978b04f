#pragma once
#include <memory>

#include "engine/render/Camera.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// A way for a camera to stand and look.
struct ICameraState {
  virtual ~ICameraState() = default;
  virtual Vec3 TargetPosition() const = 0;
  virtual Quat TargetRotation() const = 0;
  virtual void OnLateUpdate() = 0;  // each frame, before both are read
};

// Moves the camera beside it.
class AbstractCameraController : public BaseGameObject {
 public:
  void OnCreate() override;

 protected:
  // Keeps the camera `offset` metres before whatever hides `position`. Gives its squared distance from there.
  float CheckCollision(Vec3 position, float offset, LayerMask worldLayers);

  Ref<engine::Camera> m_camera;
  std::unique_ptr<ICameraState> m_currentState;

 private:
  void KeepOffWalls(LayerMask worldLayers);
};

}  // namespace game
