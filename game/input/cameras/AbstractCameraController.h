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

// Moves the camera on its object, or on one below it that something else may move, too.
class AbstractCameraController : public BaseGameObject {
 public:
  void OnCreate() override;

 protected:
  // Brings the camera towards `position` until no wall is between them, nor within `offset` metres behind it, nor so
  // near that one would see through. Gives its squared distance from `position`.
  float CheckCollision(Vec3 position, float offset, LayerMask worldLayers);

  Ref<engine::Camera> m_camera;
  std::unique_ptr<ICameraState> m_currentState;

 private:
  float Clearance() const;
};

}  // namespace game
