#pragma once
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/render/Renderer.h"

namespace engine {

struct Sprite;                   // engine/ui/Graphic.h
class Strip : public Renderer {  // a band that faces the camera
 public:
  float width = 0.1f;
  Gradient colors;
  Bounds WorldBounds() const override;

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;
};
struct LineRenderer : Strip {
  std::vector<Vec3> points;
  bool inWorld = true;
};
struct TrailRenderer : Strip {
  float seconds = 0.5f;
  void Clear();
};  // begins anew when enabled
class SpriteRenderer : public Renderer {
 public:
  Ref<Sprite> sprite;
  Color color;
  float pixelsPerMetre = 100;
  Bounds WorldBounds() const override;

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;
};
class ParticleSystem : public Renderer {  // fields may change while it plays; they count for new particles
 public:
  enum class Shape { Point, Cone, Sphere, Disc };
  float duration = 1;
  bool loop = false, playOnEnable = true, inWorld = true;
  float rate = 10;
  int burst = 0;  // a second; at the start of each duration
  Shape shape = Shape::Cone;
  float angle = 25, radius = 0;
  Vec2 lifetime{1}, speed{1}, size{0.2f}, spin{0};  // anything between x and y
  float gravity = 0, drag = 0, stretch = 0;         // stretch: drawn as long as it flies in this time
  Gradient colors;
  Curve sizeOverLife;
  Vec4 custom{0};  // over its life; custom: "_Custom" in the shader
  void Play();
  void Stop();
  void StopAndClear();  // with all below it. Stop: the living end by themselves
  void Emit(int count);
  bool IsPlaying() const;  // emitting, or any alive
  Bounds WorldBounds() const override;

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;
};

}  // namespace engine
