#pragma once
#include <limits>
#include <utility>
#include <vector>

#include "engine/assets/Fields.h"
#include "engine/core/Math.h"

namespace engine {

// A point of a curve, and the curve's slopes before and after it. Straight: the slope of the line to the neighbour on
// that side.
struct Key {
  static constexpr float Straight = std::numeric_limits<float>::quiet_NaN();
  float time = 0, value = 0;
  float in = Straight, out = Straight;
};

// Keys in the order of time.
struct Curve : std::vector<Key> {
  using std::vector<Key>::vector;
  // Before the first and after the last key: that key's value. Without keys: 0.
  float At(float time) const;
  float Length() const;  // the last key's time
};

struct Gradient {
  std::vector<std::pair<float, Color>> colors;  // their own alpha counts only while `alphas` is empty
  std::vector<std::pair<float, float>> alphas;
  Color At(float time) const;  // without colors: white
};

}  // namespace engine
