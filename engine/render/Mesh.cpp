#include "engine/render/Mesh.h"

#include "engine/core/Log.h"
#include "engine/render/gpu/Gpu.h"

namespace engine {

namespace {

std::vector<Tracked*> LoadMesh(std::string_view path, std::string_view bytes) {
  std::optional<MeshData> data = MeshData::FromBytes(bytes);
  if (!data) {
    Log::Error("Mesh " + std::string(path) + ": damaged");
    return {};
  }
  Mesh& mesh = Mesh::Create();
  static_cast<MeshData&>(mesh) = std::move(*data);
  return {&mesh};
}
const AssetLoader loader("mesh", LoadMesh);

}  // namespace

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

Mesh& Mesh::Create() { return MakeAsset<Mesh>(); }

void Mesh::Update() { m_changed = m_moved = true; }
void Mesh::Move() { m_moved = true; }

MeshMemory& Mesh::Memory() const {
  if (!m_memory) m_memory = std::make_unique<MeshMemory>();
  if (std::exchange(m_moved, false)) m_memory->Fill(vertices.data(), vertices.size() * sizeof(Vertex));
  if (std::exchange(m_changed, false)) m_memory->SetTriangles(indices);
  return *m_memory;
}

}  // namespace engine
