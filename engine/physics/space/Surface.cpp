#include "engine/physics/space/Surface.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace engine {
namespace {

// Triangles reach this share of their size further than drawn; otherwise some rays slip through between two of them.
constexpr float Seam = 1e-5f;

Bounds BoundsOf(const Triangle& t) {
  const Bounds tight = t.Extent();
  return Grown(tight, glm::length(tight.max - tight.min) * Seam);
}

// Points in the same place count as one, since hard edges have a point for each face.
bool IsClosed(std::span<const Triangle> triangles) {
  const auto before = [](Vec3 a, Vec3 b) { return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z); };
  std::map<Vec3, int, decltype(before)> numbers(before);
  std::vector<std::pair<int, int>> edges;
  const auto number = [&](Vec3 point) { return numbers.emplace(point, int(numbers.size())).first->second; };
  for (const Triangle& t : triangles) {
    const int a = number(t.a), b = number(t.b), c = number(t.c);
    for (auto [from, to] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) edges.push_back(std::minmax(from, to));
  }
  std::sort(edges.begin(), edges.end());
  for (std::size_t i = 0; i < edges.size(); i += 2) {
    if (i + 1 == edges.size() || edges[i] != edges[i + 1]) return false;
    if (i + 2 < edges.size() && edges[i] == edges[i + 2]) return false;
  }
  return !edges.empty();
}

}  // namespace

std::vector<int> SoundTriangles(std::span<const Vec3> points, std::span<const int> triangles) {
  const auto isSound = [&](int corner) {
    return corner >= 0 && corner < std::ssize(points) && IsFinite(points[corner]);
  };
  std::vector<int> sound;
  for (; triangles.size() >= 3; triangles = triangles.subspan(3)) {
    const auto triangle = triangles.first(3);
    if (std::ranges::all_of(triangle, isSound)) sound.insert(sound.end(), triangle.begin(), triangle.end());
  }
  return sound;
}

const Surface& Surface::Cube() {
  static const Surface cube = [] {
    std::vector<Vec3> corners;
    for (int i = 0; i < 8; ++i) corners.push_back(Vec3(i & 1, i >> 1 & 1, i >> 2) - 0.5f);
    const int sides[] = {0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5, 0, 1, 5, 0, 5, 4,
                         2, 6, 7, 2, 7, 3, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6};
    return Surface(corners, sides);
  }();
  return cube;
}

Surface::Surface(std::span<const Vec3> points, std::span<const int> triangles) {
  std::vector<Triangle> all;
  std::vector<Bounds> boxes;
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Triangle triangle{points[triangles[i]], points[triangles[i + 1]], points[triangles[i + 2]]};
    if (!std::isfinite(triangle.Normal().x)) continue;  // it has no area
    all.push_back(triangle);
    boxes.push_back(BoundsOf(triangle));
    m_extent = Joined(m_extent, boxes.back());
  }
  m_isClosed = IsClosed(all);
  for (std::uint32_t index : m_tree.Build(boxes, 2)) {
    const Triangle& t = all[index];
    m_triangles.push_back(t);
    m_faces.push_back({t.a, t.b - t.a, t.c - t.a});
  }
}

template <bool BothSides> inline float Surface::Hit(const Face& face, const RayLine& ray, float reach) {
  const Vec3 across = glm::cross(ray.direction, face.toC);
  const float facing = glm::dot(face.toB, across);  // above 0: the ray comes from outside
  if (BothSides ? facing == 0 : !(facing > 0)) return reach;
  const float scale = 1 / facing;
  const Vec3 from = ray.origin - face.corner;
  const float b = glm::dot(from, across) * scale;
  if (!(b >= -Seam && b <= 1 + Seam)) return reach;
  const Vec3 up = glm::cross(from, face.toB);
  const float c = glm::dot(ray.direction, up) * scale;
  if (!(c >= -Seam && b + c <= 1 + Seam)) return reach;
  const float distance = glm::dot(face.toC, up) * scale;
  return distance >= 0 && distance < reach ? distance : reach;
}

int Surface::Cast(const RayLine& ray, float& reach) const {
  int nearest = -1;
  reach = m_tree.AlongRay(ray, reach, [&](std::uint32_t place, float soFar) {
    const float distance = Hit<false>(m_faces[place], ray, soFar);
    if (distance < soFar) nearest = int(place);
    return distance;
  });
  return nearest;
}

bool Surface::Contains(Vec3 point) const {
  if (!m_isClosed || !Overlaps(m_extent, {point, point})) return false;
  const RayLine ray(point, glm::normalize(Vec3(0.31f, 0.83f, 0.47f)));  // hardly ever along an edge
  bool isLeaving = false;
  m_tree.AlongRay(ray, std::numeric_limits<float>::infinity(), [&](std::uint32_t place, float soFar) {
    const Face& face = m_faces[place];
    const float distance = Hit<true>(face, ray, soFar);
    if (distance < soFar) isLeaving = glm::dot(glm::cross(face.toB, face.toC), ray.direction) > 0;
    return distance;
  });
  return isLeaving;
}

}  // namespace engine
