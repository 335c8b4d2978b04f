#pragma once
#include <cmath>
#include <optional>

#include "engine/core/Math.h"

namespace engine {

// Tells where the points of a UI object's plane lie on the screen.
struct Flat {
  Vec2 right{1, 0}, up{0, 1}, origin{0};

  Flat() = default;
  explicit Flat(const Mat4& m) : right(m[0]), up(m[1]), origin(m[3]) {}

  Vec2 operator()(Vec2 local) const { return right * local.x + up * local.y + origin; }

  // The object's point that lies at this place of the screen. None: the object is scaled to nothing, or seen from its
  // edge.
  std::optional<Vec2> Back(Vec2 point) const {
    const float area = right.x * up.y - right.y * up.x;
    if (!(std::abs(area) > 1e-12f)) return std::nullopt;
    const Vec2 from = point - origin;
    return Vec2(from.x * up.y - from.y * up.x, right.x * from.y - right.y * from.x) / area;
  }
};

}  // namespace engine
