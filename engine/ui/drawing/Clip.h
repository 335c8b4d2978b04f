#pragma once
#include <vector>

#include "engine/ui/Graphic.h"
#include "engine/ui/drawing/Flat.h"

namespace engine {

// The part of a polygon that lies on one side of a line: the side to which `inwards` points.
Polygon CutOff(const Polygon& polygon, Vec2 lineThrough, Vec2 inwards);

// The part of the screen that masks leave visible.
class Clip {
 public:
  // Adds a mask that leaves only these pieces visible.
  void Add(const std::vector<Polygon>& pieces, const Flat& toScreen);
  bool IsEmpty() const { return m_masks.empty(); }
  bool Contains(Vec2 point) const;
  void Cut(UiMesh& mesh) const;

 private:
  struct Piece {
    Polygon corners;  // counter-clockwise
    Vec2 low, high;
    bool isUpright;  // a rectangle along the axes
  };
  static void Cut(const UiVertex* triangle, const Piece& piece, UiMesh& into);
  std::vector<std::vector<Piece>> m_masks;
};

}  // namespace engine
