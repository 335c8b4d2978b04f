#pragma once
#include <optional>

#include "engine/core/Scene.h"

namespace engine {

class Texture;

class Camera : public Component {
 public:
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
  static Ref<Camera> Main();                   // first active one tagged "MainCamera"
  Mat4 Projection() const;
  Mat4 View() const;
  Vec2 Size() const;                        // Size: pixels
  Mat4 Oblique(Vec4 viewSpacePlane) const;  // Projection() with this as near plane
  void CopySettings(const Camera&);         // pose too
  void Render();                            // draws this camera once, now, enabled or not (rule 2)
  Vec3 ToViewport(Vec3 world) const;
  Vec3 ToScreen(Vec3 world) const;  // z: metres in front, below 0 behind
  Vec3 FromScreen(Vec3 pixelsAndDepth) const;
  Ray ScreenRay(Vec2 pixels) const;
  Ray ViewportRay(Vec2) const;
  bool Sees(Vec3 center, float radius) const;  // by its view alone, walls don't count
};
struct CameraListener {
  virtual void BeforeCamera(Camera&) {}
  virtual void AfterCamera(Camera&) {}
};  // on the camera's object

}  // namespace engine
