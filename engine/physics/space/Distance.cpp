#include "engine/physics/space/Distance.h"

namespace engine {
namespace {

constexpr float Tiny = 1e-12f;
constexpr float Touching = 1e-10f;  // a squared distance

float Squared(Vec3 v) { return glm::dot(v, v); }

Closest Between(Vec3 here, Vec3 there) { return {here, there, Squared(here - there)}; }

float Share(float part, float whole) { return whole > Tiny ? glm::clamp(part / whole, 0.0f, 1.0f) : 0; }

// How high a segment's ends are above a triangle's plane.
struct Heights {
  Heights(const Segment& segment, const Triangle& triangle)
      : normal(glm::cross(triangle.b - triangle.a, triangle.c - triangle.a)),
        from(glm::dot(normal, segment.from - triangle.a)), to(glm::dot(normal, segment.to - triangle.a)) {}
  Vec3 normal;
  float from, to;  // heights of the segment's ends, multiplied by the normal's length

  bool AreApart() const { return (from > 0) != (to > 0); }
  Vec3 Crossing(const Segment& segment) const {
    return segment.from + (segment.to - segment.from) * (from / (from - to));
  }
};

}  // namespace

Vec3 ClosestOn(const Segment& segment, Vec3 point) {
  const Vec3 along = segment.to - segment.from;
  return segment.from + along * Share(glm::dot(point - segment.from, along), Squared(along));
}

// Finds out above which region of the triangle the point lies: a corner, a side or the face.
Vec3 ClosestOn(const Triangle& t, Vec3 point) {
  const Vec3 ab = t.b - t.a, ac = t.c - t.a;
  const Vec3 fromA = point - t.a, fromB = point - t.b, fromC = point - t.c;
  const float abA = glm::dot(ab, fromA), acA = glm::dot(ac, fromA);
  if (abA <= 0 && acA <= 0) return t.a;
  const float abB = glm::dot(ab, fromB), acB = glm::dot(ac, fromB);
  if (abB >= 0 && acB <= abB) return t.b;
  const float shareC = abA * acB - abB * acA;
  if (shareC <= 0 && abA >= 0 && abB <= 0) return t.a + ab * (abA / (abA - abB));
  const float abC = glm::dot(ab, fromC), acC = glm::dot(ac, fromC);
  if (acC >= 0 && abC <= acC) return t.c;
  const float shareB = abC * acA - abA * acC;
  if (shareB <= 0 && acA >= 0 && acC <= 0) return t.a + ac * (acA / (acA - acC));
  const float shareA = abB * acC - abC * acB;
  const float bToC = acB - abB, cToB = abC - acC;
  if (shareA <= 0 && bToC >= 0 && cToB >= 0) return t.b + (t.c - t.b) * (bToC / (bToC + cToB));
  return t.a + (ab * shareB + ac * shareC) / (shareA + shareB + shareC);
}

Closest ClosestOf(const Segment& here, const Segment& there) {
  const Vec3 u = here.to - here.from, v = there.to - there.from, apart = here.from - there.from;
  const float uu = Squared(u), vv = Squared(v), uv = glm::dot(u, v);
  const float ua = glm::dot(u, apart), va = glm::dot(v, apart);
  const float along = Share(uv * va - vv * ua, uu * vv - uv * uv);
  const Vec3 onThere = there.from + v * Share(va + uv * along, vv);
  const Vec3 onHere = here.from + u * Share(glm::dot(onThere - here.from, u), uu);
  return Between(onHere, onThere);
}

Closest ClosestOf(const Segment& here, const Triangle& there) {
  const Heights heights(here, there);
  if (heights.AreApart()) {
    const Vec3 through = heights.Crossing(here);
    const Closest inside = Between(through, ClosestOn(there, through));
    if (inside.squared < Touching) return {inside.here, inside.there, 0};
  }
  const bool isFromNearer = std::abs(heights.from) <= std::abs(heights.to);
  const Vec3 nearer = isFromNearer ? here.from : here.to, other = isFromNearer ? here.to : here.from;
  Closest best = Between(nearer, ClosestOn(there, nearer));
  // If `nearer` lies above the face, it is as close to the triangle as to its plane. No other point of the segment is
  // closer, unless the segment goes through the plane.
  const float height = isFromNearer ? heights.from : heights.to;
  const bool isAboveFace = best.squared * Squared(heights.normal) <= height * height * 1.0001f;
  if (here.from == here.to || (isAboveFace && !heights.AreApart())) return best;
  const auto consider = [&best](const Closest& next) {
    if (next.squared < best.squared) best = next;
  };
  consider(Between(other, ClosestOn(there, other)));
  consider(ClosestOf(here, Segment{there.a, there.b}));
  consider(ClosestOf(here, Segment{there.b, there.c}));
  consider(ClosestOf(here, Segment{there.c, there.a}));
  return best;
}

bool Cross(const Triangle& one, const Triangle& other) {
  const auto sideThrough = [](const Triangle& sides, const Triangle& face) {
    for (const Segment& side : {Segment{sides.a, sides.b}, Segment{sides.b, sides.c}, Segment{sides.c, sides.a}}) {
      const Heights heights(side, face);
      if (!heights.AreApart()) continue;
      const Vec3 point = heights.Crossing(side);
      if (Squared(point - ClosestOn(face, point)) < Touching) return true;
    }
    return false;
  };
  return sideThrough(one, other) || sideThrough(other, one);
}

}  // namespace engine
