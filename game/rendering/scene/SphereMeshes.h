#pragma once
#include "engine/render/Mesh.h"
#include "game/foundation/Game.h"

namespace game {

// Spheres of flat facets, each with three vertices of its own. The second texture coordinates hold the facet's centre
// and a number that differs between neighbours, so that a shader can move each facet as a whole.
struct OctahedronSphere {
  static MeshData Create(int subdivisions, float radius);  // `subdivisions`: 0 to 6
};
struct IcosahedronSphere {
  static MeshData Create(int subdivisions, float radius);
};

}  // namespace game
