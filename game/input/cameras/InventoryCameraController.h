#pragma once
#include "engine/render/Camera.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Lets fingers turn a camera around what a menu shows. FindController finds it while it is active.
class InventoryCameraController : public BaseGameObject {
 public:
  bool IsInteractable = true;  // whether fingers on the menu turn and zoom the camera

  virtual void SetDefault();      // makes the camera's present direction the default
  virtual void ResetTransform();  // turns the camera back to the default direction
  virtual void Navigate(Vec2 input);
  virtual void Zoom(float input);
  virtual void Touched() {}
  virtual void SetOffset(Vec3 additionalOffset) { m_cameraAdditiveOffset = additionalOffset; }
  void SetMinMaxY(float minY, float maxY);  // limits of the pitch, in degrees; down is positive

  Ref<engine::Camera> Camera() const { return m_targetCamera; }
  float CameraMinY() const { return m_cameraMinY; }
  float CameraMaxY() const { return m_cameraMaxY; }

  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    using T = InventoryCameraController;
    field(Names<&T::m_targetCamera, &T::m_rotationZoomFactorWeight, &T::m_distance, &T::m_checkZoomOnCameraY,
                &T::m_cameraMinY, &T::m_cameraMaxY, &T::m_defaultFov, &T::m_rotationSens, &T::m_zoomSens,
                &T::m_maxZoomDistance, &T::m_minZoomDistance, &T::m_cameraMaxHeight, &T::m_cameraMinHeight,
                &T::m_cameraOffset, &T::m_zoomOffsetFactor>);
  }

 protected:
  struct Pose {
    Vec3 position;
    Quat rotation;
  };
  virtual Pose TranslateInner() const { return Orbit(m_distance); }  // the camera's place, seen from this object
  Pose Orbit(float distance) const;                                  // the camera's place on its orbit
  float OrbitDistance() const { return m_distance; }
  Vec3 AdditiveOffset() const { return m_cameraAdditiveOffset; }
  float DefaultFov() const { return m_defaultFov; }
  Vec2 CameraRotation() const { return m_currentCameraRotation; }
  Vec2 InitialRotation() const { return m_initialCameraRotation; }
  void TurnTo(Vec2 rotation) { m_currentCameraRotation = m_targetCameraRotation = rotation; }

 private:
  float Nearness() const;  // how far the camera is zoomed in, 0 to 1
  void Apply();

  Ref<engine::Camera> m_targetCamera;
  float m_distance = 3, m_cameraMinY = 0, m_cameraMaxY = 0, m_defaultFov = 25;
  float m_rotationZoomFactorWeight = 1;  // how much distance limits looking up and down; 0: not at all
  bool m_checkZoomOnCameraY = true;
  float m_rotationSens = 0.5f, m_zoomSens = 20;
  float m_maxZoomDistance = 40, m_minZoomDistance = 10, m_cameraMaxHeight = 0, m_cameraMinHeight = 0;
  Vec3 m_cameraOffset{0};
  float m_zoomOffsetFactor = 0.35f;

  Vec2 m_initialCameraRotation{0}, m_currentCameraRotation{0}, m_targetCameraRotation{0};  // pitch, yaw
  Vec3 m_currentCameraOffset{0}, m_cameraAdditiveOffset{0};
  float m_zoomDistance = 0;
};

}  // namespace game
