#include "engine/assets/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

float Blend(const Key& from, const Key& to, float time) {
  const float length = to.time - from.time;
  const float straight = (to.value - from.value) / length;
  const float leaving = (std::isfinite(from.out) ? from.out : straight) * length;
  const float arriving = (std::isfinite(to.in) ? to.in : straight) * length;
  const float t = (time - from.time) / length;
  const float rest = 1 - t;
  return rest * rest * ((1 + 2 * t) * from.value + t * leaving) + t * t * ((3 - 2 * t) * to.value - rest * arriving);
}

Color Mix(const Color& from, const Color& to, float t) {
  return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}
float Mix(float from, float to, float t) { return Lerp(from, to, t); }

template <class T> T AtTime(const std::vector<std::pair<float, T>>& keys, float time) {
  const auto next =
      std::find_if(keys.begin(), keys.end(), [&](const std::pair<float, T>& key) { return key.first > time; });
  if (next == keys.begin()) return next->second;
  const auto& from = *std::prev(next);
  return next == keys.end() ? from.second : Mix(from.second, next->second, InverseLerp(from.first, next->first, time));
}

constexpr int PiecesEachSpan = 16;

// How the line passes a point: by both neighbours, the nearer one counting more, so that it never overshoots on uneven
// spans.
Vec3 HeadingAt(const std::vector<Vec3>& points, std::size_t i) {
  const Vec3 arriving = i > 0 ? points[i] - points[i - 1] : Vec3(0);
  const Vec3 leaving = i + 1 < points.size() ? points[i + 1] - points[i] : Vec3(0);
  const float before = glm::length(arriving), behind = glm::length(leaving);
  if (before == 0) return Normalized(leaving);
  if (behind == 0) return Normalized(arriving);
  return (arriving / before * behind + leaving / behind * before) / (before + behind);
}

struct Span {
  Vec3 from, way, leaving, arriving;
  Span(const std::vector<Vec3>& points, std::size_t i)
      : from(points[i]), way(points[i + 1] - points[i]), leaving(HeadingAt(points, i) * glm::length(way)),
        arriving(HeadingAt(points, i + 1) * glm::length(way)) {}

  Vec3 At(float t) const {
    return from + t * (leaving + t * (3.0f * way - 2.0f * leaving - arriving + t * (leaving + arriving - 2.0f * way)));
  }
  Vec3 SlopeAt(float t) const {
    return leaving +
           t * (2.0f * (3.0f * way - 2.0f * leaving - arriving) + 3.0f * t * (leaving + arriving - 2.0f * way));
  }
};

// Walks along the line; `visit` gets the place and the length so far and may end the walk with true.
template <class Visit> void Walk(const std::vector<Vec3>& points, Visit&& visit) {
  float walked = 0;
  for (std::size_t i = 0; i + 1 < points.size(); ++i) {
    const Span span(points, i);
    Vec3 last = span.from;
    for (int piece = 0; piece < PiecesEachSpan; ++piece) {
      const Vec3 next = span.At(static_cast<float>(piece + 1) / PiecesEachSpan);
      const float length = glm::distance(last, next);
      if (visit(span, piece, walked, length)) return;
      walked += length;
      last = next;
    }
  }
}

// Calls `take` with the span and the share of it that lie at the distance.
template <class Take> void Locate(const std::vector<Vec3>& points, float distance, Take&& take) {
  Walk(points, [&](const Span& span, int piece, float walked, float length) {
    const float share = length > 0 ? std::clamp((distance - walked) / length, 0.0f, 1.0f) : 0;
    take(span, (static_cast<float>(piece) + share) / PiecesEachSpan);
    return distance <= walked + length;
  });
}

}  // namespace

float Curve::At(float time) const {
  if (empty()) return 0;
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

float Track::Length() const {
  float total = 0;
  Walk(points, [&](const Span&, int, float walked, float length) {
    total = walked + length;
    return false;
  });
  return total;
}

Vec3 Track::At(float distance) const {
  Vec3 place = points.empty() ? Vec3(0) : points.front();
  Locate(points, distance, [&](const Span& span, float t) { place = span.At(t); });
  return place;
}

Vec3 Track::Direction(float distance) const {
  Vec3 slope(0, 0, 1);
  Locate(points, distance, [&](const Span& span, float t) { slope = span.SlopeAt(t); });
  return Normalized(slope);
}

}  // namespace engine
