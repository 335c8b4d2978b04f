#include "game/rendering/scene/SphereMeshes.h"

#include <algorithm>
#include <array>

#include "game/foundation/log/CinderLog.h"

namespace game {

namespace {

using Facet = std::array<Vec3, 3>;  // its corners, at distance 1 from the sphere's centre

// A value between 0 and 1 for each number, far apart for neighbours: the number's digits in base 3, in reverse order
// behind the point.
float VanDerCorput(std::uint32_t number) {
  float value = 0;
  for (float place = 1 / 3.f; number > 0; number /= 3, place /= 3) value += float(number % 3) * place;
  return value;
}

void AddFacet(MeshData& mesh, Facet corners, float radius) {
  const auto first = std::uint32_t(mesh.vertices.size());
  if (glm::dot(glm::cross(corners[1] - corners[0], corners[2] - corners[0]), corners[0]) < 0) {
    std::swap(corners[1], corners[2]);  // front faces run clockwise
  }
  const Vec3 center = (corners[0] + corners[1] + corners[2]) * (radius / 3);
  static constexpr Vec2 uvs[] = {{0, 0}, {1, 0}, {0.4f, 1}};
  for (std::uint32_t i = 0; i < 3; ++i) {
    mesh.vertices.push_back({.position = corners[i] * radius,
                             .normal = Normalized(center),
                             .uv = uvs[i],
                             .uv1 = Vec4(center, 3 * VanDerCorput(first))});
    mesh.indices.push_back(first + i);
  }
}

void AddDivided(MeshData& mesh, const Facet& f, int subdivisions, float radius) {
  if (subdivisions <= 0) return AddFacet(mesh, f, radius);
  const Vec3 a = Normalized(f[0] + f[1]), b = Normalized(f[1] + f[2]), c = Normalized(f[2] + f[0]);
  for (const Facet& part : {Facet{f[0], a, c}, {f[1], b, a}, {f[2], c, b}, {a, b, c}}) {
    AddDivided(mesh, part, subdivisions - 1, radius);
  }
}

// Adds rows of facets, from the corner `f[0]` to the opposite side.
void AddRows(MeshData& mesh, const Facet& f, int rows, float radius) {
  const auto corner = [&](int row, int column) {
    return Normalized(f[0] * float(rows - row) + f[1] * float(row - column) + f[2] * float(column));
  };
  for (int row = 0; row < rows; ++row) {
    for (int i = 0; i <= row; ++i) {
      AddFacet(mesh, {corner(row, i), corner(row + 1, i), corner(row + 1, i + 1)}, radius);
      if (i < row) AddFacet(mesh, {corner(row, i), corner(row + 1, i + 1), corner(row, i + 1)}, radius);
    }
  }
}

}  // namespace

MeshData OctahedronSphere::Create(int subdivisions, float radius) {
  if (subdivisions < 0) {
    CinderLog::LogWarning("Octahedron Sphere subdivisions increased to minimum, which is 0.");
  } else if (subdivisions > 6) {
    CinderLog::LogWarning("Octahedron Sphere subdivisions decreased to maximum, which is 6.");
  }
  MeshData mesh;
  for (int side = 0; side < 8; ++side) {
    const Vec3 x(side & 1 ? -1 : 1, 0, 0), y(0, side & 2 ? -1 : 1, 0), z(0, 0, side & 4 ? -1 : 1);
    AddRows(mesh, {y, x, z}, 1 << std::clamp(subdivisions, 0, 6), radius);
  }
  mesh.FitBounds();
  return mesh;
}

MeshData IcosahedronSphere::Create(int subdivisions, float radius) {
  constexpr float Golden = 1.618034f;
  static constexpr Vec3 corners[] = {{-1, Golden, 0}, {1, Golden, 0}, {-1, -Golden, 0}, {1, -Golden, 0},
                                     {0, -1, Golden}, {0, 1, Golden}, {0, -1, -Golden}, {0, 1, -Golden},
                                     {Golden, 0, -1}, {Golden, 0, 1}, {-Golden, 0, -1}, {-Golden, 0, 1}};
  static constexpr int faces[20][3] = {{0, 11, 5}, {0, 5, 1},  {0, 1, 7},   {0, 7, 10}, {0, 10, 11},
                                       {1, 5, 9},  {5, 11, 4}, {11, 10, 2}, {10, 7, 6}, {7, 1, 8},
                                       {3, 9, 4},  {3, 4, 2},  {3, 2, 6},   {3, 6, 8},  {3, 8, 9},
                                       {4, 9, 5},  {2, 4, 11}, {6, 2, 10},  {8, 6, 7},  {9, 8, 1}};
  MeshData mesh;
  for (const auto& [a, b, c] : faces) {
    AddDivided(mesh, {Normalized(corners[a]), Normalized(corners[b]), Normalized(corners[c])}, subdivisions, radius);
  }
  mesh.FitBounds();
  return mesh;
}

}  // namespace game
