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
  Vec3 position{0}, normal{0, 1, 0};  // normals are smooth, for the outline; faces get their tone without them
  std::uint32_t rgba = ~0u;           // red in the lowest byte; alpha: how much paint it takes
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
  static Mesh& Create();  // fill the members, then Update; its owner destroys it, at the latest the engine
  void Update();          // after every change; leaves the bounds alone
  void Move();            // the same when only what vertices hold has changed, not how many there are

  MeshMemory& Memory() const;  // what the graphics card holds of it, brought up to date

 private:
  mutable bool m_changed = true, m_moved = true;
  mutable std::unique_ptr<MeshMemory> m_memory;
};

}  // namespace engine
