#include "content/make/MapMesh.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <glm/gtx/intersect.hpp>
#include <limits>
#include <vector>

#include "content/make/Build.h"
#include "content/make/MapShapes.h"

namespace make {
namespace {

using engine::MeshData;
using engine::Vec3;

// Collects the triangles that lie near a cell.
class Faces {
 public:
  explicit Faces(Vec3 cell) : m_cell(cell) {}
  void Add(const MeshData& body) {
    if (!IsNear(body.bounds.min, body.bounds.max)) return;
    for (std::size_t i = 0; i < body.indices.size(); i += 3) {
      const auto corner = [&](std::size_t which) { return body.vertices[body.indices[i + which]].position; };
      const std::array face{corner(0), corner(1), corner(2)};
      if (IsNear(glm::min(face[0], glm::min(face[1], face[2])), glm::max(face[0], glm::max(face[1], face[2]))))
        m_faces.push_back(face);
    }
  }
  float DistanceFrom(Vec3 eye, Vec3 way) const {
    float nearest = std::numeric_limits<float>::max(), distance = 0;
    glm::vec2 place;
    for (const auto& [a, b, c] : m_faces) {
      if (glm::intersectRayTriangle(eye, way, a, b, c, place, distance) && distance > 0)
        nearest = std::min(nearest, distance);
    }
    return nearest;
  }

 private:
  bool IsNear(Vec3 low, Vec3 high) const {
    const Vec3 away = glm::max(low - m_cell, m_cell - high);
    return std::max(away.x, away.z) < CellSize;
  }

  Vec3 m_cell;
  std::vector<std::array<Vec3, 3>> m_faces;
};

// Whether the cell has no thing on it. Things are rounder than the boxes that stop shots, so ShowWhatStopsAShot checks
// them instead.
bool IsBare(const Plan& plan, int row, int column) {
  return plan.IsInside(row, column) && !FindProp(plan.At(row, column).sign);
}

// Looks to all sides from a cell, up and down too. Tells how often one sees through what would stop a shot.
int CountHoles(const Plan& plan, int row, int column, const Faces& met, const Faces& seen) {
  int holes = 0;
  for (const Vec3 way : {Vec3(1, 0, 0), {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}, {0, 1, 0}}) {
    if (!IsBare(plan, row - int(way.z), column + int(way.x))) continue;
    for (const float aside : {-0.7f, 0.1f, 0.8f}) {
      for (const float height : {0.15f, 0.6f, 1.6f}) {
        Vec3 eye = plan.Middle(row, column) + Vec3(way.z, 0, way.x) * aside;
        eye.y = plan.GroundAt(eye.x, eye.z) + height;
        const float end = met.DistanceFrom(eye, way);
        holes += end < CellSize && seen.DistanceFrom(eye, way) > end + 0.05f;
      }
    }
  }
  return holes;
}

struct BuiltMap {
  std::string path;
  Plan plan;
  std::vector<Thing> things;
  std::vector<MapPiece> pieces;
  MeshData shade;

  Faces SeenAround(Vec3 cell) const {
    Faces seen(cell);
    for (const MapPiece& piece : pieces) seen.Add(piece.mesh), seen.Add(piece.shaded);
    return seen;
  }
};

std::vector<BuiltMap> BuildMaps() {
  const Sources sources = ReadSources("content");
  Product product;
  const Catalogue catalogue(sources, product);
  std::vector<BuiltMap> maps;
  for (const auto& [path, source] : sources) {
    if (!source.IsBelow("maps/")) continue;
    const Json text = ReadJson(source, product);
    const Plan plan(text, path, product);
    const MapStyle style(text, catalogue);
    maps.push_back({path, plan, style.things, BuildMapPieces(plan, style, catalogue, product),
                    BuildShade(plan, style, catalogue, product)});
  }
  return maps;
}

TEST(Maps, HaveNoHolesInGroundAndWalls) {
  for (const BuiltMap& map : BuildMaps()) {
    const Plan& plan = map.plan;
    const MeshData hull = ToMesh(BuildHull(plan));
    for (int row = 0; row < plan.Rows(); ++row) {
      for (int column = 0; column < plan.Columns(); ++column) {
        if (plan.At(row, column).IsWall() || !IsBare(plan, row, column)) continue;
        Faces met(plan.Middle(row, column));
        met.Add(hull);
        EXPECT_EQ(CountHoles(plan, row, column, met, map.SeenAround(plan.Middle(row, column))), 0)
            << map.path << ": around row " << row + 1 << ", column " << column + 1;
      }
    }
  }
}

// Where a thing looks much smaller than the box that stops shots, one sees a head beside it that no shot reaches.
TEST(Maps, ShowWhatStopsAShot) {
  constexpr float Rounder = 0.25f;  // metres that a thing may lack at the edges of its box
  for (const BuiltMap& map : BuildMaps()) {
    for (int row = 0; row < map.plan.Rows(); ++row) {
      for (int column = 0; column < map.plan.Columns(); ++column) {
        const Prop* thing = FindProp(map.plan.At(row, column).sign);
        if (!thing) continue;
        const Vec3 middle = map.plan.Middle(row, column), half = thing->size / 2.f;
        const Faces seen = map.SeenAround(middle);
        for (const Vec3 way : {Vec3(1, 0, 0), {0, 0, 1}}) {
          const Vec3 aside(way.z, 0, way.x);
          const float depth = glm::dot(half, way), width = glm::dot(half, aside) - Rounder;
          for (const float side : {-width, width}) {
            const Vec3 eye =
                middle - way * (depth + 0.05f) + aside * side + Vec3(0, thing->size.y - Rounder - 0.05f, 0);
            EXPECT_LT(seen.DistanceFrom(eye, way), 2 * depth)
                << map.path << ": row " << row + 1 << ", column " << column + 1 << ", a " << thing->shape;
          }
        }
      }
    }
  }
}

// Whoever stands at a wall would look into a panel that reaches too far from it.
TEST(Maps, HangNothingIntoTheFaceOfWhoStandsAtAWall) {
  constexpr float Tall = 1.8f, Farthest = 0.31f;  // metres; eyes stay 0.4 from the wall, and see nothing within 0.09
  const Sources sources = ReadSources("content");
  Product product;
  const Catalogue catalogue(sources, product);
  PropShapes shapes(catalogue, product);
  for (const auto& [path, source] : sources) {
    if (!source.IsBelow("maps/")) continue;
    const Json map = ReadJson(source, product);
    for (const Json& area : map.at("areas")) {
      const Json panels = area.value("panels", Json::array());
      for (const std::string name : panels) {
        if (name.empty()) continue;
        for (const engine::Vertex& vertex : shapes.Find(name).mesh.vertices)
          if (vertex.position.y < Tall) ASSERT_LT(vertex.position.z, Farthest) << name;
      }
    }
  }
}

// A thing without a shadow seems to float.
TEST(Maps, CastShadowsWithAllThatStandsThere) {
  constexpr float Sky = 50;        // metres: the height from which the test looks down
  constexpr float Flat = 0.4f;     // metres: what is lower needs no shadow
  constexpr float Rougher = 0.5f;  // metres that a thing may be higher than what casts its shadow
  for (const BuiltMap& map : BuildMaps()) {
    std::vector<Vec3> places;
    for (const Thing& thing : map.things) places.push_back(thing.position);
    for (int row = 1; row < map.plan.Rows() - 1; ++row)  // not the outermost walls: trees lean over them
      for (int column = 1; column < map.plan.Columns() - 1; ++column) places.push_back(map.plan.Middle(row, column));
    for (const Vec3 place : places) {
      if (!map.plan.IsInside(map.plan.RowAt(place.z), map.plan.ColumnAt(place.x))) continue;
      Faces shade(place);
      shade.Add(map.shade);
      const auto topOf = [&](const Faces& faces) {
        return Sky - faces.DistanceFrom({place.x + 0.05f, Sky, place.z + 0.03f}, {0, -1, 0});
      };
      if (const float top = topOf(map.SeenAround(place)); top > Flat)
        EXPECT_GT(topOf(shade), top - Rougher) << map.path << ": at " << place.x << ", " << place.z;
    }
  }
}

}  // namespace
}  // namespace make
