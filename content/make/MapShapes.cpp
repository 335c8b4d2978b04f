#include "content/make/MapShapes.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace make {

using engine::MeshData;
using engine::Vec3;

namespace {

// A convex part of a shape: what is below all of its planes lies inside.
struct Part {
  std::vector<engine::Vec4> planes;
  engine::Bounds bounds = engine::NoBounds;

  bool Hides(Vec3 place) const {
    constexpr float Deep = 0.0005f;
    return std::ranges::all_of(planes, [&](engine::Vec4 p) { return glm::dot(Vec3(p), place) < p.w - Deep; });
  }
};

// A shape as the parts that it was made of: they tell which of its sides nobody will see.
class Solids {
 public:
  explicit Solids(const MeshData& shape) : m_shape(shape) {
    std::uint32_t end = 0;  // one more than the highest corner of the current part
    for (std::size_t i = 0; i < shape.indices.size(); i += 3) {
      const std::array corners{shape.indices[i], shape.indices[i + 1], shape.indices[i + 2]};
      if (m_parts.empty() || std::ranges::min(corners) >= end) m_parts.emplace_back();
      end = std::max(end, std::ranges::max(corners) + 1);
      Add(corners);
    }
  }

  // The shape for use in hundreds of places. It lacks the sides that other parts, the ground or the wall behind it
  // hide, and the edges of thin plates on walls. Its parts come in reverse order: the small ones, which stand last in a
  // shape, are drawn first. What they hide of the large ones is then never painted.
  MeshData Lean() const {
    MeshData lean;
    std::map<std::uint32_t, std::uint32_t> places;  // the new number of each corner
    for (const Triangle& triangle : m_triangles | std::views::reverse) {
      if (IsHidden(triangle)) continue;
      for (const std::uint32_t corner : triangle.corners) {
        const auto [place, isNew] = places.try_emplace(corner, std::uint32_t(lean.vertices.size()));
        if (isNew) lean.vertices.push_back(m_shape.vertices[corner]);
        lean.indices.push_back(place->second);
      }
    }
    lean.bounds = m_shape.bounds;
    return lean;
  }

 private:
  struct Triangle {
    std::array<std::uint32_t, 3> corners;
    engine::Vec4 plane;
    std::size_t part;
  };

  void Add(const std::array<std::uint32_t, 3>& corners) {
    const auto at = [&](std::size_t corner) { return m_shape.vertices[corners[corner]].position; };
    const Vec3 normal = engine::Normalized(glm::cross(at(1) - at(0), at(2) - at(0)));
    const engine::Vec4 plane(normal, glm::dot(normal, at(0)));
    Part& part = m_parts.back();
    part.planes.push_back(plane);
    for (const std::size_t corner : {0, 1, 2}) part.bounds = engine::Joined(part.bounds, {at(corner), at(corner)});
    m_triangles.push_back({corners, plane, m_parts.size() - 1});
  }

  bool IsHidden(const Triangle& triangle) const {
    constexpr float Thin = 0.13f;
    const engine::Vec4 plane = triangle.plane;
    if (std::abs(plane.w) < 0.001f && std::min(plane.y, plane.z) < -0.99f) return true;
    const engine::Bounds& own = m_parts[triangle.part].bounds;
    const bool isOnWall = m_shape.bounds.min.z > -0.001f;
    if (isOnWall && own.max.z - own.min.z < Thin && plane.z < 0.99f) return true;
    return std::ranges::any_of(m_parts, [&](const Part& part) {
      return &part != &m_parts[triangle.part] && std::ranges::all_of(triangle.corners, [&](std::uint32_t corner) {
        return part.Hides(m_shape.vertices[corner].position);
      });
    });
  }

  const MeshData& m_shape;
  std::vector<Part> m_parts;
  std::vector<Triangle> m_triangles;
};

}  // namespace

void Append(const MeshData& from, MeshData& to) {
  const auto first = std::uint32_t(to.vertices.size());
  to.vertices.insert(to.vertices.end(), from.vertices.begin(), from.vertices.end());
  for (const std::uint32_t index : from.indices) to.indices.push_back(first + index);
}

MeshData Placed(MeshData shape, Vec3 at, float degrees) {
  const engine::Quat turn = engine::FromEuler({0, degrees, 0});
  for (engine::Vertex& vertex : shape.vertices) {
    vertex.position = at + turn * vertex.position;
    vertex.normal = turn * vertex.normal;
  }
  return shape;
}

const Shape& PropShapes::Find(const std::string& name) {
  const auto [known, isNew] = m_shapes.try_emplace(name);
  Shape& shape = known->second;
  if (!isNew) return shape;
  shape = BuildShape("shapes/props/" + name + ".shape", m_catalogue, m_faults);
  shape.mesh = Solids(shape.mesh).Lean();
  return shape;
}

}  // namespace make
