#pragma once
#include "engine/core/Math.h"

namespace engine {

struct Segment {
  Vec3 from{0}, to{0};
};

struct Triangle {
  Vec3 a{0}, b{0}, c{0};
  Vec3 Normal() const { return glm::normalize(glm::cross(b - a, c - a)); }
  Bounds Extent() const { return {glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c))}; }
};

// The places at which two things come closest.
struct Closest {
  Vec3 here{0}, there{0};
  float squared = 0;  // the distance, squared
};

Vec3 ClosestOn(const Segment&, Vec3 point);
Vec3 ClosestOn(const Triangle&, Vec3 point);
Closest ClosestOf(const Segment& here, const Segment& there);
Closest ClosestOf(const Segment& here, const Triangle& there);
bool Cross(const Triangle&, const Triangle&);

}  // namespace engine
