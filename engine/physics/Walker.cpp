#include "engine/physics/Walker.h"

#include <utility>

namespace engine {
namespace {

constexpr float Tolerance = 1e-4f;       // shorter ways and lesser depths count as none
constexpr float GroundDistance = 0.02f;  // whoever is that close to the ground stands on it
constexpr float CeilingSlope = -0.5f;    // a surface whose normal's y is lower is a ceiling, not a wall

// Whether the line comes as near to the plane of the face as `distance`. If it doesn't, the distance to the triangle
// itself, which takes longer, needn't be worked out.
bool IsNearPlane(const Segment& line, const Obstacles::Face& face, float distance) {
  const float from = glm::dot(face.normal, line.from - face.triangle.a);
  const float to = glm::dot(face.normal, line.to - face.triangle.a);
  return std::min(from, to) <= distance && std::max(from, to) >= -distance;
}

}  // namespace

Vec3 Walker::Go(Vec3 way) {
  const float length = glm::length(way);
  const Vec3 direction = length > 0 ? way / length : Vec3{0};
  const float careful = m_is.radius / 2;
  m_isRising = way.y > 0;
  float left = length, stride = std::max(careful, left);
  do {
    const float next = std::min(stride, left);
    const Vec3 by = direction * next;
    if (IsFree(Joined(Extent(), {Extent().min + by, Extent().max + by}))) {
      m_blocked.below = false;
      m_at += by;
      stride *= 2;
    } else if (next > careful) {
      stride = std::max(careful, next / 4);
      continue;
    } else {
      const Vec3 from = m_at;
      Step(by);
      if (glm::distance(from, m_at) < Tolerance) break;
      stride = careful;
    }
    left -= next;
  } while (left > 0);
  return glm::length(m_at) < Tolerance ? Vec3{0} : m_at;
}

bool Walker::IsFree(const Bounds& region) {
  m_near.faces.clear();
  m_near.rounds.clear();
  m_gather(Grown(region, m_is.stepHeight + GroundDistance), m_near);
  return m_near.faces.empty() && m_near.rounds.empty();
}

void Walker::Step(Vec3 by) {
  const Vec3 from = m_at;
  m_at += by;
  m_blocked.below = false;  // tells of the way's end only; `sides` and `above` tell of the whole way
  const float depth = PushOut();
  if (depth <= Tolerance) return;
  const Vec3 to = std::exchange(m_at, from);
  if (depth <= Worst().depth + Tolerance) {  // the walker is stuck, but may move if it is no deeper in than before
    m_at = to;
  } else {
    (m_isRising ? m_blocked.above : by.y < 0 ? m_blocked.below : m_blocked.sides) = true;
  }
}

// Pushes the walker out of whatever it stands in. Returns how deep it is still in something: there may be no way out.
float Walker::PushOut() {
  constexpr int tries = 12;
  for (int i = 0; i < tries; ++i) {
    const Contact worst = Worst();
    if (worst.push == Push::None) return 0;
    if (worst.push == Push::Up) m_blocked.below = true;
    if (worst.push == Push::Aside) m_blocked.sides = true;
    if (worst.push == Push::Down) m_blocked.above = true;
    m_at += worst.out * worst.depth;
  }
  return Worst().depth;
}

// The contact that pushes the walker next. Ground comes first: a walker that has been lifted onto a step no longer runs
// into the step's side.
Walker::Contact Walker::Worst() {
  Contact worst;
  const Segment line = Line();
  const Bounds around = Grown(Extent(), GroundDistance);
  for (const Obstacles::Face& face : m_near.faces)
    if (Overlaps(face.extent, around) && IsNearPlane(line, face, m_is.radius + GroundDistance))
      Consider(ClosestOf(line, face.triangle), m_is.radius, &face.normal, worst);
  for (const Obstacles::Round& round : m_near.rounds)
    Consider(ClosestOf(line, round.line), m_is.radius + round.radius, nullptr, worst);
  return worst;
}

void Walker::Consider(const Closest& closest, float reach, const Vec3* faceNormal, Contact& worst) {
  const float near = reach + GroundDistance;
  if (closest.squared > near * near) return;
  Contact contact = Lift(closest, reach, faceNormal);
  if (contact.push == Push::Up && contact.depth <= Tolerance / 2) {
    // The walker stands only on something below its lower end, and never while it rises.
    const float up = closest.here.y - closest.there.y;
    if (!m_isRising && up >= m_is.flattest * std::sqrt(closest.squared)) m_blocked.below = true;
    return;
  }
  if (contact.push == Push::None) contact = Away(closest, reach, faceNormal);
  if (contact.depth <= Tolerance / 2) return;
  const bool isGround = contact.push == Push::Up, wasGround = worst.push == Push::Up;
  if (isGround != wasGround ? isGround : contact.depth > worst.depth) worst = contact;
}

// The push out of ground that one can stand on. It goes straight up: along the ground's normal it would let the walker
// slide down slopes.
Walker::Contact Walker::Lift(const Closest& closest, float reach, const Vec3* faceNormal) const {
  const float distance = std::sqrt(closest.squared), feet = m_at.y - m_is.height / 2;
  const Vec3 normal = distance > 1e-5f ? (closest.here - closest.there) / distance : faceNormal ? *faceNormal : Vec3{0};
  const float steepness = faceNormal ? std::abs(faceNormal->y) : normal.y;
  if (steepness < m_is.flattest || normal.y < 0 || closest.there.y - feet > m_is.stepHeight) return {};
  if (faceNormal && glm::dot(normal, *faceNormal) > 0.999f) return {Push::Up, (reach - distance) / normal.y, {0, 1, 0}};
  // On an edge, or on something round, the walker is lifted until the ball at its lower end rests there.
  const Vec3 centre = Line().from;
  const float x = centre.x - closest.there.x, z = centre.z - closest.there.z;
  const float above = std::sqrt(std::max(0.0f, reach * reach - x * x - z * z));
  return {Push::Up, closest.there.y + above - centre.y, {0, 1, 0}};
}

// The push out of what one can't stand on: down from ceilings, sideways from walls and steep slopes. If it went
// upwards, too, a walker could climb a steep slope by walking against it.
Walker::Contact Walker::Away(const Closest& closest, float reach, const Vec3* faceNormal) const {
  const float distance = std::sqrt(closest.squared), depth = reach - distance;
  const Vec3 normal = distance > 1e-5f ? (closest.here - closest.there) / distance
                      : faceNormal     ? *faceNormal
                                       : Vec3{1, 0, 0};
  if (normal.y < CeilingSlope) return {Push::Down, depth / -normal.y, {0, -1, 0}};
  const float flat = std::sqrt(normal.x * normal.x + normal.z * normal.z);
  if (flat < 0.5f) return {Push::Aside, depth, normal};
  return {Push::Aside, depth / flat, Vec3{normal.x, 0, normal.z} / flat};
}

Segment Walker::Line() const {
  const Vec3 half{0, std::max(0.0f, m_is.height / 2 - m_is.radius), 0};
  return {m_at - half, m_at + half};
}

Bounds Walker::Extent() const {
  const Segment line = Line();
  return Grown({line.from, line.to}, m_is.radius);
}

}  // namespace engine
