#include "engine/physics/space/Shape.h"

#include <glm/gtc/matrix_access.hpp>

namespace engine {
namespace {

// The distance at which a ray enters a ball; infinity: it doesn't.
float EnterBall(Vec3 fromCentre, Vec3 direction, float radius) {
  const float towards = glm::dot(fromCentre, direction);
  const float inside = towards * towards - glm::dot(fromCentre, fromCentre) + radius * radius;
  return inside < 0 ? std::numeric_limits<float>::infinity() : -towards - std::sqrt(inside);
}

}  // namespace

Shape::Shape(const Segment& line, float radius)
    : m_bounds(Grown({glm::min(line.from, line.to), glm::max(line.from, line.to)}, radius)), m_line(line),
      m_radius(radius) {}

Shape::Shape(const Surface& surface, const Mat4& toWorld) : m_surface(&surface), m_toWorld(toWorld) {
  const float volume = glm::determinant(glm::mat3(toWorld));
  if (volume == 0 || !std::isfinite(1 / volume) || surface.Triangles().empty()) return;  // scaled to nothing
  m_toOwn = glm::mat4x3(glm::inverse(toWorld));
  m_bounds = Transformed(surface.Extent(), m_toWorld);
  m_isMirrored = volume < 0;
}

Vec3 Shape::Size() const {
  if (!m_surface) return {m_radius, glm::distance(m_line.from, m_line.to), m_radius};
  const Vec3 own = m_surface->Extent().max - m_surface->Extent().min;
  return own * Vec3(glm::length(m_toWorld[0]), glm::length(m_toWorld[1]), glm::length(m_toWorld[2]));
}

bool Shape::Cast(const RayLine& ray, Hit& hit) const {
  if (!m_surface) return CastRound(ray, hit);
  const RayLine own(m_toOwn * Vec4(ray.origin, 1), m_toOwn * Vec4(ray.direction, 0));
  if (IsBox()) return CastBox(own, hit);
  const int face = m_surface->Cast(own, hit.distance);
  if (face < 0) return false;
  hit.face = face;
  return true;
}

bool Shape::CastBox(const RayLine& own, Hit& hit) const {
  const Vec3 one = (-0.5f - own.origin) * own.inverse, other = (0.5f - own.origin) * own.inverse;
  const Vec3 entries = glm::min(one, other), exits = glm::max(one, other);
  const int axis = entries.x > entries.y ? (entries.x > entries.z ? 0 : 2) : (entries.y > entries.z ? 1 : 2);
  const float entry = entries[axis];
  if (!(entry >= 0 && entry < hit.distance && entry <= std::min({exits.x, exits.y, exits.z}))) return false;
  hit = {entry, axis};
  return true;
}

bool Shape::CastRound(const RayLine& ray, Hit& hit) const {
  // Moves the ray's start near the shape, since the sums below are less exact from far away. It doesn't move right up
  // to the shape: rounding would put some starts inside.
  const float start = std::max(
      0.0f, glm::dot(m_line.from - ray.origin, ray.direction) - 2 * m_radius - glm::length(m_line.to - m_line.from));
  const Vec3 origin = ray.origin + ray.direction * start;
  const Vec3 nearest = origin - ClosestOn(m_line, origin);
  if (start == 0 && glm::dot(nearest, nearest) < m_radius * m_radius) return false;

  const Vec3 axis = m_line.to - m_line.from, from = origin - m_line.from;
  const float length2 = glm::dot(axis, axis), along = glm::dot(axis, ray.direction), height = glm::dot(axis, from);
  const float a = length2 - along * along;
  const float b = length2 * glm::dot(from, ray.direction) - height * along;
  const float c = length2 * glm::dot(from, from) - height * height - m_radius * m_radius * length2;
  const float inside = b * b - a * c;
  float entry = std::numeric_limits<float>::infinity();
  if (a > 1e-6f * length2 && inside >= 0) {
    const float side = (-b - std::sqrt(inside)) / a, at = height + side * along;
    if (at > 0 && at < length2) entry = side;
  }
  entry = std::min(
      {entry, EnterBall(from, ray.direction, m_radius), EnterBall(origin - m_line.to, ray.direction, m_radius)});
  if (!(entry >= 0 && start + entry < hit.distance)) return false;
  hit.distance = start + entry;
  return true;
}

Vec3 Shape::Normal(const RayLine& ray, const Hit& hit) const {
  if (!m_surface) {
    const Vec3 point = ray.origin + ray.direction * hit.distance;
    return glm::normalize(point - ClosestOn(m_line, point));
  }
  const glm::mat3 toOwn(m_toOwn);
  Vec3 own{0};
  if (IsBox()) {
    own[hit.face] = glm::dot(glm::row(toOwn, hit.face), ray.direction) > 0 ? -1.0f : 1.0f;
  } else {
    own = (*m_surface)[hit.face].Normal();
  }
  return glm::normalize(own * toOwn);
}

bool Shape::Contains(Vec3 point) const {
  if (m_surface) return m_surface->Contains(m_toOwn * Vec4(point, 1));
  const Vec3 apart = point - ClosestOn(m_line, point);
  return glm::dot(apart, apart) <= m_radius * m_radius;
}

bool Shape::TouchesLine(const Segment& line, float radius) const {
  if (!m_surface) return ClosestOf(m_line, line).squared <= (m_radius + radius) * (m_radius + radius);
  const bool isApart = TrianglesNear(Shape(line, radius).m_bounds, [&](const Triangle& triangle) {
    return ClosestOf(line, triangle).squared > radius * radius;
  });
  return !isApart || Contains(line.from);
}

bool Shape::Touches(const Shape& other) const {
  if (!Overlaps(m_bounds, other.m_bounds)) return false;
  if (other.IsRound()) return TouchesLine(other.m_line, other.m_radius);
  if (IsRound()) return other.TouchesLine(m_line, m_radius);
  const bool isApart = TrianglesNear(other.m_bounds, [&](const Triangle& mine) {
    return other.TrianglesNear(mine.Extent(), [&](const Triangle& theirs) { return !Cross(mine, theirs); });
  });
  const auto aPoint = [](const Shape& of) { return of.m_toWorld * Vec4((*of.m_surface)[0].a, 1); };
  return !isApart || Contains(aPoint(other)) || other.Contains(aPoint(*this));
}

Bounds Shape::ToOwn(const Bounds& world) const { return Transformed(world, m_toOwn); }

}  // namespace engine
