#include "engine/render/Mesh.h"

#include "engine/core/Log.h"
#include "engine/render/MadeAssets.h"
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

Mesh& Mesh::Create() { return Make<Mesh>(); }

void Mesh::Update() { m_changed = true; }

MeshMemory& Mesh::Memory() const {
  if (!m_memory) m_memory = std::make_unique<MeshMemory>();
  if (m_changed) m_memory->Fill(vertices, indices);
  m_changed = false;
  return *m_memory;
}

}  // namespace engine
