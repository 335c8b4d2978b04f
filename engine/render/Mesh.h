#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

namespace engine {

struct Vertex {
  Vec3 position{0}, normal{0, 1, 0};   // normals are smooth: the outline needs them, faces don't (rule 13)
  std::uint32_t rgba = ~0u, bone = 0;  // alpha: how much paint it takes. Each vertex hangs on one bone
  Vec2 uv{0};
  Vec4 uv1{0};
};
struct MeshBone {
  std::string name;
  Vec3 position{0};
};                 // at rest, where no bone is turned
struct MeshData {  // plain, on any thread: `make` writes .mesh files with it
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<MeshBone> bones;
  Bounds bounds;
  void FitBounds();
  void SmoothNormals();
  std::string ToBytes() const;  // equal positions share a normal
};
struct Mesh : Asset, MeshData {
  static Mesh& Create();  // fill the members, then Update; the owner destroys it
  void Update();          // after every change; leaves bounds alone
};

}  // namespace engine
