#pragma once
#include <glm/mat4x3.hpp>

#include "engine/physics/space/Surface.h"

namespace engine {

// A collider's form where it stands now: a thick line (sphere, capsule), or a surface (box, mesh).
class Shape {
 public:
  Shape() = default;  // touches nothing
  Shape(const Segment& line, float radius);
  Shape(const Surface& surface, const Mat4& toWorld);

  const Bounds& WorldBounds() const { return m_bounds; }
  bool IsRound() const { return !m_surface; }
  const Segment& Line() const { return m_line; }
  float Radius() const { return m_radius; }
  bool IsBox() const { return m_surface == &Surface::Cube(); }
  // In metres. Of a sphere or capsule: radius, length of its line, radius; else the lengths of the sides.
  Vec3 Size() const;
  const glm::mat4x3& ToWorld() const { return m_toWorld; }  // only for a surface

  struct Hit {
    float distance;
    int face = 0;
  };
  // If the ray enters the shape from outside within `hit.distance`, sets `hit` to where it does; else returns false.
  bool Cast(const RayLine& ray, Hit& hit) const;
  Vec3 Normal(const RayLine& ray, const Hit& hit) const;

  bool Touches(const Shape& other) const;
  bool Contains(Vec3 point) const;
  // Visits a surface's triangles near the region, in world space; visit(triangle) returns false to end the search.
  template <class Visit> bool TrianglesNear(const Bounds& region, Visit&& visit) const;

 private:
  bool CastBox(const RayLine& ray, Hit& hit) const;
  bool CastRound(const RayLine& ray, Hit& hit) const;
  bool TouchesLine(const Segment& line, float radius) const;
  Bounds ToOwn(const Bounds& world) const;

  Bounds m_bounds = NoBounds;
  const Surface* m_surface = nullptr;
  Segment m_line;
  float m_radius = 0;
  bool m_isMirrored = false;
  glm::mat4x3 m_toOwn{1}, m_toWorld{1};  // only for a surface
};

template <class Visit> bool Shape::TrianglesNear(const Bounds& region, Visit&& visit) const {
  if (!m_surface) return true;
  return m_surface->Touching(ToOwn(region), [&](const Triangle& own) {
    const auto toWorld = [this](Vec3 point) { return m_toWorld * Vec4(point, 1); };
    const Triangle world = m_isMirrored ? Triangle{toWorld(own.a), toWorld(own.c), toWorld(own.b)}
                                        : Triangle{toWorld(own.a), toWorld(own.b), toWorld(own.c)};
    return visit(world);
  });
}

}  // namespace engine
