#pragma once
#include <array>
#include <deque>
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"

namespace engine {

void AddQuad(MeshData&, const std::array<Vec3, 4>& corners, const Rect& uv, std::uint32_t rgba);

// Builds its shape anew for each camera, in world space. Without a material it is drawn unlit and transparent.
class BuiltRenderer : public Renderer {
 public:
  void OnEnable() override;

 protected:
  const Mesh* Geometry(const Camera&, Mat4& toWorld) override;
  virtual void Build(const Camera&, MeshData&) const = 0;

 private:
  Mesh m_mesh;
};

// A band that faces the camera.
class Strip : public BuiltRenderer {
 public:
  float width = 0.1f;
  Gradient colors;  // along the band
  Bounds WorldBounds() const override;

  static void Fields(auto&& field) {
    Renderer::Fields(field);
    field(Names<&Strip::width, &Strip::colors>);
  }

 protected:
  void Build(const Camera&, MeshData&) const override;
  virtual std::vector<Vec3> Path() const = 0;  // in the world
};

class LineRenderer : public Strip {
 public:
  std::vector<Vec3> points;
  bool inWorld = true;

  static void Fields(auto&& field) {
    Strip::Fields(field);
    field(Names<&LineRenderer::points, &LineRenderer::inWorld>);
  }

 protected:
  std::vector<Vec3> Path() const override;
};

// A band along the way that its object has gone in the last `seconds`. It begins anew when enabled.
class TrailRenderer : public Strip {
 public:
  float seconds = 0.5f;
  void Clear();

  void OnEnable() override;
  static void Fields(auto&& field) {
    Strip::Fields(field);
    field(Names<&TrailRenderer::seconds, &TrailRenderer::Clear>);
  }

 protected:
  std::vector<Vec3> Path() const override;
  void Advance(float dt) override;

 private:
  struct Place {
    Vec3 at;
    float age;
  };
  std::deque<Place> m_places;  // the newest first
};

// A picture that lies in its object's xy plane.
class SpriteRenderer : public BuiltRenderer {
 public:
  Ref<Sprite> sprite;
  Color color;
  float pixelsPerMetre = 100;
  Bounds WorldBounds() const override;

  static void Fields(auto&& field) {
    Renderer::Fields(field);
    field(Names<&SpriteRenderer::sprite, &SpriteRenderer::color, &SpriteRenderer::pixelsPerMetre>);
  }

 protected:
  const Mesh* Geometry(const Camera&, Mat4& toWorld) override;
  void Build(const Camera&, MeshData&) const override;

 private:
  Rect Area() const;
};

}  // namespace engine
