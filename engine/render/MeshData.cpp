#include <algorithm>
#include <cstring>
#include <map>

#include "engine/render/Mesh.h"

namespace engine {

namespace {

constexpr std::string_view Mark = "MESH";
constexpr std::uint32_t MostCorners = 1'000'000, MostBones = 1'000;

template <class T> void Put(std::string& into, const T* from, std::size_t count = 1) {
  into.append(reinterpret_cast<const char*>(from), count * sizeof(T));
}

// Takes plain values from the front of a file; after the first that isn't there, nothing more.
struct Reader {
  std::string_view rest;
  bool ok = true;

  std::string_view Take(std::size_t bytes) {
    ok = ok && bytes <= rest.size();
    if (!ok) return {};
    const std::string_view taken = rest.substr(0, bytes);
    rest.remove_prefix(bytes);
    return taken;
  }
  template <class T> T Get() {
    T value{};
    if (const auto bytes = Take(sizeof(T)); ok) std::memcpy(&value, bytes.data(), sizeof(T));
    return value;
  }
  template <class T> void Get(std::vector<T>& into, std::size_t count) {
    const auto bytes = Take(count * sizeof(T));
    if (!ok) return;
    into.resize(count);
    if (count) std::memcpy(into.data(), bytes.data(), bytes.size());
  }
};

bool AreFinite(const auto& vector) {
  for (int i = 0; i < vector.length(); ++i) {
    if (!std::isfinite(vector[i])) return false;
  }
  return true;
}

bool IsSound(const MeshData& mesh) {
  const auto soundVertex = [&](const Vertex& v) {
    return AreFinite(v.position) && AreFinite(v.normal) && AreFinite(v.uv) && AreFinite(v.uv1) &&
           v.bone < std::max<std::size_t>(mesh.bones.size(), 1);
  };
  const auto soundIndex = [&](std::uint32_t index) { return index < mesh.vertices.size(); };
  const auto soundBone = [](const MeshBone& bone) { return AreFinite(bone.position); };
  return mesh.indices.size() % 3 == 0 && std::ranges::all_of(mesh.vertices, soundVertex) &&
         std::ranges::all_of(mesh.indices, soundIndex) && std::ranges::all_of(mesh.bones, soundBone) &&
         AreFinite(mesh.bounds.min) && AreFinite(mesh.bounds.max);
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
  std::string bytes(Mark);
  const std::uint32_t counts[] = {std::uint32_t(vertices.size()), std::uint32_t(indices.size()),
                                  std::uint32_t(bones.size())};
  Put(bytes, counts, 3);
  Put(bytes, vertices.data(), vertices.size());
  Put(bytes, indices.data(), indices.size());
  for (const MeshBone& bone : bones) {
    const auto length = std::uint16_t(bone.name.size());
    Put(bytes, &length);
    bytes += bone.name;
    Put(bytes, &bone.position);
  }
  Put(bytes, &bounds);
  return bytes;
}

std::optional<MeshData> MeshData::FromBytes(std::string_view bytes) {
  Reader in{bytes};
  if (in.Take(Mark.size()) != Mark) return std::nullopt;
  const auto vertices = in.Get<std::uint32_t>(), indices = in.Get<std::uint32_t>(), bones = in.Get<std::uint32_t>();
  if (!in.ok || vertices > MostCorners || indices > MostCorners || bones > MostBones) return std::nullopt;

  MeshData mesh;
  in.Get(mesh.vertices, vertices);
  in.Get(mesh.indices, indices);
  for (std::uint32_t i = 0; i < bones && in.ok; ++i) {
    const auto length = in.Get<std::uint16_t>();
    const std::string_view name = in.Take(length);
    mesh.bones.push_back({std::string(name), in.Get<Vec3>()});
  }
  mesh.bounds = in.Get<Bounds>();
  if (!in.ok || !in.rest.empty() || !IsSound(mesh)) return std::nullopt;
  return mesh;
}

}  // namespace engine
