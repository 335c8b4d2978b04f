#pragma once
#include <cmath>
#include <utility>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

struct Key {
  float time = 0, value = 0, in = NAN, out = NAN;
};  // slopes; NAN: straight to the neighbour
struct Curve : std::vector<Key> {
  float At(float time) const;
  float Length() const;
};  // outside: nearest key; empty: 0
struct Gradient {
  std::vector<std::pair<float, Color>> colors;
  std::vector<std::pair<float, float>> alphas;
  Color At(float) const;
};              // empty: white
struct Track {  // a smooth line through points, measured along itself
  std::vector<Vec3> points;
  float Length() const;
  Vec3 At(float distance) const;
  Vec3 Direction(float distance) const;
};

}  // namespace engine
