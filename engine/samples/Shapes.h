#pragma once
#include <array>
#include <initializer_list>

#include "engine/render/Mesh.h"

namespace engine::samples {

// `rgb` is 0xRRGGBB. Each shader uses `alpha` in its own way: "character" mixes in the team's colour by it.
inline std::uint32_t Paint(std::uint32_t rgb, float alpha = 0) {
  return (rgb >> 16 & 255) | (rgb & 0xff00) | (rgb & 255) << 16 | std::uint32_t(alpha * 255) << 24;
}

struct Part {
  Vec3 at{0}, size{1};
  std::uint32_t rgba = ~0u;
  float taper = 1;  // width of the top, as a share of the bottom's
  Mat4 turned{1};
  std::uint32_t bone = 0;
};

// Shapes made of flat faces.
struct Shape : MeshData {
  void Face(std::initializer_list<Vec3> corners, std::uint32_t rgba, std::uint32_t bone = 0) {
    const auto first = std::uint32_t(vertices.size());
    for (Vec3 corner : corners) vertices.push_back({.position = corner, .rgba = rgba, .bone = bone});
    for (std::uint32_t i = 2; i < corners.size(); ++i) indices.insert(indices.end(), {first, first + i - 1, first + i});
  }

  void Box(const Part& part) {
    std::array<Vec3, 8> q;
    for (int i = 0; i < 8; ++i) {
      const float wide = i & 2 ? part.taper : 1;
      const Vec3 side(i & 1 ? wide : -wide, i & 2 ? 1 : -1, i & 4 ? wide : -wide);
      q[i] = Vec3(part.turned * Vec4(part.at + side * part.size * 0.5f, 1));
    }
    static constexpr int faces[6][4] = {{0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0},
                                        {1, 3, 7, 5}, {2, 6, 7, 3}, {4, 0, 1, 5}};
    for (const auto& f : faces) Face({q[f[0]], q[f[1]], q[f[2]], q[f[3]]}, part.rgba, part.bone);
  }

  void Ball(Vec3 at, float radius, std::uint32_t rgba, std::uint32_t bone = 0) {
    constexpr int Around = 10, Down = Around / 2;
    const auto corner = [&](int i, int j) {
      const float u = float(i) * glm::two_pi<float>() / Around, v = float(j) * glm::pi<float>() / Down;
      return at + radius * Vec3(std::sin(v) * std::cos(u), std::cos(v), std::sin(v) * std::sin(u));
    };
    for (int i = 0; i < Around; ++i) {
      Face({corner(i, 0), corner(i + 1, 1), corner(i, 1)}, rgba, bone);
      for (int j = 1; j < Down - 1; ++j) {
        Face({corner(i, j), corner(i + 1, j), corner(i + 1, j + 1), corner(i, j + 1)}, rgba, bone);
      }
      Face({corner(i, Down - 1), corner(i + 1, Down - 1), corner(i, Down)}, rgba, bone);
    }
  }

  Mesh& Finish() {
    SmoothNormals();
    FitBounds();
    Mesh& mesh = Mesh::Create();
    static_cast<MeshData&>(mesh) = std::move(*this);
    return mesh;
  }
};

}  // namespace engine::samples
