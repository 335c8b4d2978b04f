#pragma once
#include <optional>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/render/Texture.h"

namespace engine {

// The settings that one camera can take over from another.
struct CameraSettings {
  enum class Kind { Game, Preview, Reflection };
  Kind kind = Kind::Game;
  float depth = 0;  // cameras with a lower one are drawn first
  LayerMask layers{~0u};
  Ref<Texture> target;  // none: the screen
  float fieldOfView = 60, nearPlane = 0.1f, farPlane = 300;
  bool orthographic = false;
  float orthographicSize = 5;                  // half the height of the view, in metres
  float aspect = 0;                            // 0: the target's
  std::optional<Mat4> ownProjection, ownView;  // if set, they replace what the fields and the object's pose give
};

// Looks along its object's forward axis. Its matrices give the near plane the depth -1, the far one 1.
class Camera : public Component, public CameraSettings {
 public:
  static Ref<Camera> Main();  // first active one tagged "MainCamera"

  Mat4 Projection() const;
  Mat4 View() const;
  Vec2 Size() const;                        // in pixels
  Mat4 Oblique(Vec4 viewSpacePlane) const;  // Projection() with that plane as near plane
  void CopySettings(const Camera&);         // pose too

  // Draws this camera's picture now, even if it isn't enabled. While a frame is being drawn, it only logs an error.
  void Render();

  Vec3 ToViewport(Vec3 world) const;
  Vec3 ToScreen(Vec3 world) const;  // z: metres in front, below 0 behind
  Ray ScreenRay(Vec2 pixels) const;
  Ray ViewportRay(Vec2) const;

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    field(Names<&Camera::kind, &Camera::depth, &Camera::layers, &Camera::fieldOfView, &Camera::nearPlane,
                &Camera::farPlane, &Camera::orthographic, &Camera::orthographicSize, &Camera::aspect>);
    field(Names<&Camera::target>, Optional);
  }
};

// A component beside a camera that is called before and after the camera draws.
struct CameraListener {
  virtual ~CameraListener() = default;
  virtual void BeforeCamera(Camera&) {}
  virtual void AfterCamera(Camera&) {}
};

}  // namespace engine
