#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

namespace engine {

struct Vertex {
  Vec3 position{0}, normal{0, 1, 0};  // normals are smooth, for outlines; most shaders compute face normals instead
  std::uint32_t rgba = ~0u;           // red in the lowest byte; alpha: how much of a paint or pattern shows here
  std::uint32_t bone = 0;             // each vertex hangs on one bone
  Vec2 uv{0};
  Vec4 uv1{0};
};

struct MeshBone {
  std::string name;
  Vec3 position{0};  // at rest, where no bone is turned
};

// A shape as plain data, usable on any thread: tools write .mesh files with it.
struct MeshData {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;  // triangles, clockwise seen from outside
  std::vector<MeshBone> bones;
  Bounds bounds;

  void FitBounds();
  void SmoothNormals();  // equal positions share a normal
  std::string ToBytes() const;
  static std::optional<MeshData> FromBytes(std::string_view);  // none: damaged
};

struct MeshMemory;

struct Mesh : Asset, MeshData {
  Mesh();
  ~Mesh() override;
  // Fill the members, then call Update. The mesh ends with the engine, unless its owner destroys it before.
  static Mesh& Create();
  void Update();  // call it after every change; leaves the bounds alone
  void Move();    // faster than Update, for changes that leave the triangles and the number of vertices alone

  MeshMemory& Memory() const;  // what the graphics card holds of it, brought up to date

 private:
  mutable bool m_changed = true, m_moved = true;
  mutable std::unique_ptr<MeshMemory> m_memory;
};

}  // namespace engine
