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
  float depth = 0;
  LayerMask layers{~0u};
  Ref<Texture> target;  // none: the screen
  float fieldOfView = 60, nearPlane = 0.1f, farPlane = 300;
  bool orthographic = false;
  float orthographicSize = 5;                  // half the height
  float aspect = 0;                            // 0: the target's
  std::optional<Mat4> ownProjection, ownView;  // set: instead of what the fields and the object's pose give
};

// Looks along its object's forward axis. Depth runs from -1 to 1.
class Camera : public Component, public CameraSettings {
 public:
  static Ref<Camera> Main();  // first active one tagged "MainCamera"

  Mat4 Projection() const;
  Mat4 View() const;
  Vec2 Size() const;                        // in pixels
  Mat4 Oblique(Vec4 viewSpacePlane) const;  // Projection() with this as near plane
  void CopySettings(const Camera&);         // pose too

  // Draws this camera once, at once, even if it isn't enabled. Does nothing while a frame is being drawn, but for an
  // error line.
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
