// The body of a map: what is seen, and what shots and feet meet.
#pragma once
#include <vector>

#include "content/make/MapStyle.h"
#include "engine/render/Mesh.h"

namespace make {

struct MapPiece {
  int column = 0, row = 0;  // in pieces of 8 x 8 m
  engine::MeshData mesh;
  engine::MeshData shaded;  // what the sun never reaches: drawn without a look at the shadow map
};
std::vector<MapPiece> BuildMapPieces(const Plan&, const MapStyle&, const Catalogue&, Product& faults);

struct Hull {
  std::vector<engine::Vec3> points;
  std::vector<int> triangles;
  std::vector<engine::Bounds> blocks;  // boxes of level ground and walls, from the height 0 upwards
};
enum class Ground { All, Dry, Wet, Walls };  // Walls: only what hides all behind it
Hull BuildHull(const Plan&, Ground = Ground::All);
Hull BuildWater(const Plan&);  // the water's surface, at the height 0
engine::MeshData ToMesh(const Hull&);

// What casts a map's shadows.
engine::MeshData BuildShade(const Plan&, const MapStyle&, const Catalogue&, Product& faults);

}  // namespace make
