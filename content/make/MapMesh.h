// The body of a map: what is seen, and what shots and feet meet.
#pragma once
#include <vector>

#include "content/make/Catalogue.h"
#include "content/make/Plan.h"
#include "engine/render/Mesh.h"

namespace make {

// Share of the sky that a point of the map sees, 0 to 1.
float SkyShare(const Plan&, engine::Vec3 place, engine::Vec3 normal);

struct MapPiece {
  int column = 0, row = 0;  // in pieces of 16 x 16 m
  engine::MeshData mesh;
};
std::vector<MapPiece> BuildMapPieces(const Plan&, const Catalogue&, Product& faults);

struct Hull {
  std::vector<engine::Vec3> points;
  std::vector<int> triangles;
};
Hull BuildHull(const Plan&);

}  // namespace make
