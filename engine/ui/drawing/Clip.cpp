#include "engine/ui/drawing/Clip.h"

#include <algorithm>

namespace engine {
namespace {

UiVertex Mix(const UiVertex& a, const UiVertex& b, float t) {
  UiVertex mixed = a;
  mixed.position = glm::mix(a.position, b.position, t);
  mixed.uv = glm::mix(a.uv, b.uv, t);
  if (a.rgba != b.rgba) mixed.rgba = ToRgba(Lerp(FromRgba(a.rgba), FromRgba(b.rgba), t));
  return mixed;
}

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Above 0: the point is left of the edge, and so inside.
float Inside(Vec2 from, Vec2 to, Vec2 point) { return Cross(to - from, point - from); }

}  // namespace

Polygon CutOff(const Polygon& polygon, Vec2 lineThrough, Vec2 inwards) {
  Polygon rest;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    const float depthA = glm::dot(a - lineThrough, inwards), depthB = glm::dot(b - lineThrough, inwards);
    if (depthA >= 0) rest.push_back(a);
    if ((depthA >= 0) != (depthB >= 0)) rest.push_back(glm::mix(a, b, depthA / (depthA - depthB)));
  }
  return rest;
}

void Clip::Add(const std::vector<Polygon>& pieces, const Flat& toScreen) {
  std::vector<Piece>& mask = m_masks.emplace_back();
  for (const Polygon& polygon : pieces) {
    if (polygon.size() < 3) continue;
    Piece piece{.low = Vec2(1e30f), .high = Vec2(-1e30f)};
    for (Vec2 corner : polygon) {
      const Vec2 point = toScreen(corner);
      piece.corners.push_back(point);
      piece.low = glm::min(piece.low, point);
      piece.high = glm::max(piece.high, point);
    }
    if (Inside(piece.corners[0], piece.corners[1], piece.corners[2]) < 0) std::ranges::reverse(piece.corners);
    piece.isUpright = piece.corners.size() == 4 && std::ranges::all_of(piece.corners, [&](Vec2 corner) {
                        return (corner.x == piece.low.x || corner.x == piece.high.x) &&
                               (corner.y == piece.low.y || corner.y == piece.high.y);
                      });
    mask.push_back(std::move(piece));
  }
}

bool Clip::Contains(Vec2 point) const {
  auto holds = [&](const Piece& piece) {
    for (std::size_t i = 0; i < piece.corners.size(); ++i) {
      if (Inside(piece.corners[i], piece.corners[(i + 1) % piece.corners.size()], point) < 0) return false;
    }
    return true;
  };
  return std::ranges::all_of(m_masks, [&](const std::vector<Piece>& mask) { return std::ranges::any_of(mask, holds); });
}

void Clip::Cut(UiMesh& mesh) const {
  for (const std::vector<Piece>& mask : m_masks) {
    const auto holdsAll = [&mesh](const Piece& piece) {
      return piece.isUpright && std::ranges::all_of(mesh, [&piece](const UiVertex& vertex) {
               const Vec2 at = vertex.position;
               return at.x >= piece.low.x && at.y >= piece.low.y && at.x <= piece.high.x && at.y <= piece.high.y;
             });
    };
    if (std::ranges::any_of(mask, holdsAll)) continue;  // mostly nothing has to be cut
    UiMesh rest;
    rest.reserve(mesh.size());
    for (std::size_t i = 0; i + 2 < mesh.size(); i += 3) {
      for (const Piece& piece : mask) Cut(&mesh[i], piece, rest);
    }
    mesh = std::move(rest);
  }
}

void Clip::Cut(const UiVertex* triangle, const Piece& piece, UiMesh& into) {
  const Vec2 a = triangle[0].position, b = triangle[1].position, c = triangle[2].position;
  const Vec2 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
  if (low.x >= piece.high.x || low.y >= piece.high.y || high.x <= piece.low.x || high.y <= piece.low.y) return;
  const bool isWithin =
      low.x >= piece.low.x && low.y >= piece.low.y && high.x <= piece.high.x && high.y <= piece.high.y;
  if (piece.isUpright && isWithin) {
    into.insert(into.end(), triangle, triangle + 3);
    return;
  }
  UiMesh polygon(triangle, triangle + 3), rest;
  for (std::size_t edge = 0; edge < piece.corners.size() && !polygon.empty(); ++edge) {
    const Vec2 from = piece.corners[edge], to = piece.corners[(edge + 1) % piece.corners.size()];
    rest.clear();
    for (std::size_t i = 0; i < polygon.size(); ++i) {
      const UiVertex &now = polygon[i], &next = polygon[(i + 1) % polygon.size()];
      const float depth = Inside(from, to, now.position), nextDepth = Inside(from, to, next.position);
      if (depth >= 0) rest.push_back(now);
      if ((depth >= 0) != (nextDepth >= 0)) rest.push_back(Mix(now, next, depth / (depth - nextDepth)));
    }
    polygon.swap(rest);
  }
  for (std::size_t i = 2; i < polygon.size(); ++i) {
    into.push_back(polygon[0]);
    into.push_back(polygon[i - 1]);
    into.push_back(polygon[i]);
  }
}

}  // namespace engine
