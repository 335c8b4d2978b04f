#pragma once
#include <span>
#include <vector>

#include "engine/physics/space/BoxTree.h"
#include "engine/physics/space/Distance.h"

namespace engine {

// Leaves out the triangles with a corner that isn't among `points`, or isn't finite.
std::vector<int> SoundTriangles(std::span<const Vec3> points, std::span<const int> triangles);

// Triangles that rays and shapes can find quickly; shared by all colliders that have the same mesh. Corners run
// clockwise seen from outside, the only side from which a ray hits.
class Surface {
 public:
  static const Surface& Cube();  // sides of length 1 around the origin

  Surface(std::span<const Vec3> points, std::span<const int> triangles);

  // Shortens `reach` to the nearest hit and returns its triangle; -1: none.
  int Cast(const RayLine& ray, float& reach) const;
  // A surface is closed when each edge has two triangles. Only then it has an inside.
  bool Contains(Vec3 point) const;
  // visit(triangle) returns false to end the search.
  template <class Visit> bool Touching(const Bounds& region, Visit&& visit) const {
    return m_tree.Touching(region, [&](std::uint32_t place) { return visit(m_triangles[place]); });
  }

  const Triangle& operator[](int triangle) const { return m_triangles[triangle]; }
  const std::vector<Triangle>& Triangles() const { return m_triangles; }
  const Bounds& Extent() const { return m_extent; }

 private:
  struct Face {  // what a ray needs of a triangle
    Vec3 corner, toB, toC;
  };
  template <bool BothSides> static float Hit(const Face&, const RayLine&, float reach);

  std::vector<Face> m_faces;
  std::vector<Triangle> m_triangles;
  BoxTree m_tree;
  Bounds m_extent = NoBounds;
  bool m_isClosed = false;
};

}  // namespace engine
