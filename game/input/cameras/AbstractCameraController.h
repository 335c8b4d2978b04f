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
  virtual void OnLateUpdate() = 0;  // called in each frame, before position and rotation are read
};

// Moves its own object. The camera is on that object, or on one below it that other components may move, too.
class AbstractCameraController : public BaseGameObject {
 public:
  void OnCreate() override;

 protected:
  // Brings the camera nearer to `position` if a wall stands between them, or within `offset` metres behind the camera.
  // Also keeps the camera so far from walls that it doesn't see through them. Returns the square of the distance that
  // is left between the camera and `position`.
  float CheckCollision(Vec3 position, float offset, LayerMask worldLayers);

  Ref<engine::Camera> m_camera;
  std::unique_ptr<ICameraState> m_currentState;

 private:
  float Clearance() const;
};

}  // namespace game
