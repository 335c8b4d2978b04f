#include "engine/render/Mesh.h"
#include "engine/testing/Fuzz.h"

namespace engine {

namespace {

// Meshes come in downloaded packages, so a damaged one mustn't crash the game.
const FuzzTarget meshes([](FuzzInput& input) {
  const std::string bytes = "MESH" + input.Rest();
  const std::optional<MeshData> mesh = MeshData::FromBytes(bytes);
  if (mesh && mesh->ToBytes() != bytes) std::abort();
});

}  // namespace

}  // namespace engine
