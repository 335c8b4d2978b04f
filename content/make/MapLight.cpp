#include "content/make/MapLight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "content/make/MapGround.h"

namespace make {

using engine::MeshData;
using engine::Vec3;

void MapLight::ShineOn(MeshData& mesh) const {
  constexpr float Reach = 5, Strength = 0.45f;
  for (engine::Vertex& vertex : mesh.vertices) {
    vertex.uv.y = ShadeOf(m_plan, vertex.position, vertex.normal, m_sun);
    float light = 0;
    for (const Vec3 lamp : m_lamps) {
      const Vec3 way = lamp - vertex.position;
      const float away = glm::length(way);
      if (away >= Reach) continue;
      const float facing = std::clamp(glm::dot(way, vertex.normal) / std::max(away, 0.01f) + 0.3f, 0.f, 1.f);
      light += facing * (1 - away / Reach) * (1 - away / Reach);
    }
    if (light == 0 || vertex.uv.x > 0) continue;
    vertex.uv.x = std::min(light, 1.f) * Strength;
    const engine::Color c = engine::FromRgba(vertex.rgba);
    vertex.rgba = engine::ToRgba({c.r, c.g * (1 - 0.25f * vertex.uv.x), c.b * (1 - 0.7f * vertex.uv.x), 0});
  }
}

std::pair<MeshData, MeshData> MapLight::Divide(const MeshData& mesh) const {
  struct Half {
    MeshData mesh;
    std::map<std::array<int, 4>, std::uint32_t> places;  // new corners, by the old one and the face's normal
  } lit, shaded;
  for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto at = [&](std::size_t corner) { return mesh.vertices[mesh.indices[i + corner]].position; };
    Half& half = IsShaded(at(0), at(1), at(2)) ? shaded : lit;
    const Vec3 normal = engine::Normalized(glm::cross(at(1) - at(0), at(2) - at(0))),
               rounded = glm::round(normal * 100.f);
    for (const std::size_t corner : {0, 1, 2}) {
      const std::uint32_t old = mesh.indices[i + corner];
      const std::array face{int(old), int(rounded.x), int(rounded.y), int(rounded.z)};
      const auto [place, isNew] = half.places.try_emplace(face, std::uint32_t(half.mesh.vertices.size()));
      if (isNew) half.mesh.vertices.push_back(mesh.vertices[old]);
      half.mesh.vertices[place->second].normal = normal;
      half.mesh.indices.push_back(place->second);
    }
  }
  for (Half* half : {&lit, &shaded}) half->mesh.FitBounds();
  return {std::move(lit.mesh), std::move(shaded.mesh)};
}

// Whether a triangle lies away from the sun, or wholly in the shadow of the map.
bool MapLight::IsShaded(Vec3 a, Vec3 b, Vec3 c) const {
  const Vec3 normal = engine::Normalized(glm::cross(b - a, c - a));
  if (glm::dot(normal, SunDirection(m_sun)) >= 0) return true;
  const int steps = std::clamp(int(std::max(glm::distance(a, b), glm::distance(a, c)) / 0.4f), 1, 8);
  for (int i = 0; i <= steps; i++) {
    for (int k = 0; k <= steps - i; k++) {
      const Vec3 place = a + (b - a) * (float(i) / float(steps)) + (c - a) * (float(k) / float(steps));
      if (ShadeOf(m_plan, place, normal, m_sun) < 1) return false;
    }
  }
  return true;
}

}  // namespace make
