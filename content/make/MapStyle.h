// How a map is painted and furnished: what its plan's text says besides the plan.
#pragma once
#include "content/make/Catalogue.h"
#include "content/make/Plan.h"
#include "engine/render/Light.h"

namespace make {

// A part of the map that one tells from the others by its colours. Walls belong to the area in front of them.
struct Area {
  int firstRow = 1, lastRow = 999, firstColumn = 1, lastColumn = 999;  // from 1, as in error messages
  engine::Color floor, ledge;                                          // ledges are the sides of raised ground
  engine::Color wall, band, shed;   // sheds are the low walls, the band is on the high ones
  engine::Color paint;              // of props and panels
  std::vector<std::string> panels;  // shapes that take turns along the walls, cell by cell; "" leaves a wall bare
  bool Has(int row, int column) const;
};

// Something only to look at. It stops nobody, so it hangs high, lies flat or stands outside.
struct Thing {
  std::string shape;
  engine::Vec3 position{0};
  float turn = 0;  // degrees about the vertical axis
  engine::Color paint;
};

struct MapStyle {
  std::vector<Area> areas;  // a cell belongs to the first one that has it; the last has all the rest
  std::vector<Thing> things;
  engine::Vec2 sun{50, 30};  // degrees: how steep it shines, and towards where
  // The light that reaches the shade from the sky, and from the ground.
  engine::Color sky = engine::SceneLight::Sky, ground = engine::SceneLight::Ground;

  MapStyle(const Json& map, const Catalogue&);
  const Area& At(int row, int column) const;
};

}  // namespace make
