#include <algorithm>
#include <map>

#include "engine/core/Bytes.h"
#include "engine/render/Mesh.h"

namespace engine {

namespace {

constexpr std::uint32_t Mark = 'M' | 'E' << 8 | 'S' << 16 | 'H' << 24;
constexpr std::uint32_t MostCorners = 1'000'000, MostBones = 1'000;

void Put(const Vertex& v, ByteWriter& to) { to.Put(v.position, v.normal, v.rgba, v.bone, v.uv, v.uv1); }

Vertex GetVertex(ByteReader& from) {
  return {from.Get<Vec3>(),          from.Get<Vec3>(), from.Get<std::uint32_t>(),
          from.Get<std::uint32_t>(), from.Get<Vec2>(), from.Get<Vec4>()};
}

bool IsSound(const MeshData& mesh) {
  const std::size_t bones = std::max<std::size_t>(mesh.bones.size(), 1);
  return mesh.indices.size() % 3 == 0 &&
         std::ranges::all_of(mesh.vertices, [&](const Vertex& vertex) { return vertex.bone < bones; }) &&
         std::ranges::all_of(mesh.indices, [&](std::uint32_t index) { return index < mesh.vertices.size(); });
}

}  // namespace

void MeshData::FitBounds() {
  bounds = vertices.empty() ? Bounds{} : NoBounds;
  for (const Vertex& v : vertices) bounds = Joined(bounds, {v.position, v.position});
}

void MeshData::SmoothNormals() {
  const auto place = [](Vec3 p) {
    const Vec3 tenths = glm::round(p * 10'000.f);
    return std::array{tenths.x, tenths.y, tenths.z};
  };
  std::map<std::array<float, 3>, Vec3> sums;
  for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
    for (int corner = 0; corner < 3; ++corner) {
      const Vec3 at = vertices[indices[i + corner]].position;
      const Vec3 next = Normalized(vertices[indices[i + (corner + 1) % 3]].position - at);
      const Vec3 last = Normalized(vertices[indices[i + (corner + 2) % 3]].position - at);
      // Weighed by its angle, a face counts the same however it is cut into triangles.
      sums[place(at)] += Normalized(glm::cross(next, last)) * std::acos(std::clamp(glm::dot(next, last), -1.f, 1.f));
    }
  }
  for (Vertex& v : vertices) {
    const Vec3 normal = Normalized(sums[place(v.position)]);
    if (normal != Vec3(0)) v.normal = normal;
  }
}

std::string MeshData::ToBytes() const {
  ByteWriter to;
  to.Put(Mark);
  for (const std::size_t count : {vertices.size(), indices.size(), bones.size()}) to.Put(std::uint32_t(count));
  for (const Vertex& vertex : vertices) Put(vertex, to);
  for (const std::uint32_t index : indices) to.Put(index);
  for (const MeshBone& bone : bones) to.Put(bone.name, bone.position);
  to.Put(bounds.min, bounds.max);
  return {to.Written().begin(), to.Written().end()};
}

std::optional<MeshData> MeshData::FromBytes(std::string_view bytes) {
  ByteReader from(bytes);
  const bool isMesh = from.Get<std::uint32_t>() == Mark;
  const auto vertices = from.Get<std::uint32_t>(), indices = from.Get<std::uint32_t>(),
             bones = from.Get<std::uint32_t>();
  if (!isMesh || vertices > MostCorners || indices > MostCorners || bones > MostBones) return std::nullopt;
  if (vertices * sizeof(Vertex) + indices * sizeof(std::uint32_t) > from.Left()) return std::nullopt;

  MeshData mesh;
  mesh.vertices.resize(vertices);
  for (Vertex& vertex : mesh.vertices) vertex = GetVertex(from);
  mesh.indices.resize(indices);
  for (std::uint32_t& index : mesh.indices) index = from.Get<std::uint32_t>();
  mesh.bones.resize(bones);
  for (MeshBone& bone : mesh.bones) bone = {from.Get<std::string>(), from.Get<Vec3>()};
  mesh.bounds = {from.Get<Vec3>(), from.Get<Vec3>()};
  if (!from.Ok() || from.Left() > 0 || !IsSound(mesh)) return std::nullopt;
  return mesh;
}

}  // namespace engine
