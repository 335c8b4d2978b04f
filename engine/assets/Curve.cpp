/*
 * Finds the keys around a time and blends between them: curves by a cubic with slopes, gradients
 * in straight lines, with colors and alphas apart. Outside the keys the nearest key's value holds.
 */
#include "engine/assets/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// A cubic Hermite blend. Slopes times length give the change over the whole span; a slope that
// isn't finite, as Straight, becomes the line's. From (0, 0) to (2, 4) at 0.5, t is 0.25 and both
// changes are 4: 0.5625 + 0.4375 = 1.
float Blend(const Key& from, const Key& to, float time) {
  const float length = to.time - from.time;
  const float straight = (to.value - from.value) / length;
  const float leaving = (std::isfinite(from.out) ? from.out : straight) * length;
  const float arriving = (std::isfinite(to.in) ? to.in : straight) * length;
  const float t = (time - from.time) / length;
  const float rest = 1 - t;
  return rest * rest * ((1 + 2 * t) * from.value + t * leaving) + t * t * ((3 - 2 * t) * to.value - rest * arriving);
}

// Needs at least one key.
template <class T> T AtTime(const std::vector<std::pair<float, T>>& keys, float time) {
  const auto next =
      std::find_if(keys.begin(), keys.end(), [&](const std::pair<float, T>& key) { return key.first > time; });
  if (next == keys.begin()) return next->second;
  const auto& from = *std::prev(next);
  return next == keys.end() ? from.second : Lerp(from.second, next->second, InverseLerp(from.first, next->first, time));
}

}  // namespace

float Curve::At(float time) const {
  if (empty()) return 0;
  // Finds the first key later than `time`, so the span given to Blend is longer than zero even if
  // keys share a time.
  const auto next = std::upper_bound(begin(), end(), time, [](float at, const Key& key) { return at < key.time; });
  if (next == begin()) return front().value;
  return next == end() ? back().value : Blend(*std::prev(next), *next, time);
}

float Curve::Length() const { return empty() ? 0 : back().time; }

Color Gradient::At(float time) const {
  Color color = colors.empty() ? Color() : AtTime(colors, time);
  if (!alphas.empty()) color.a = AtTime(alphas, time);
  return color;
}

}  // namespace engine
