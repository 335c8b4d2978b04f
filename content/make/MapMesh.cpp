#include "content/make/MapMesh.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "content/make/Shape.h"

namespace make {

using engine::Vec3;

namespace {

constexpr int CellsInPiece = 8;
constexpr float Underground = -1;
constexpr float CrateSize = 1.4f, CrateHeight = 1.2f, PillarHeight = 2.4f;

using Quad = std::array<Vec3, 4>;  // clockwise seen from outside

float PropHeight(char sign) { return sign == 'o' ? CrateHeight : sign == 'O' ? PillarHeight : 0; }

// The ground with crates and pillars on it.
float TopAt(const Plan& plan, float x, float z) {
  const int column = int(std::floor(x / CellSize + float(plan.Columns()) / 2));
  const int row = int(std::floor(float(plan.Rows()) / 2 - z / CellSize));
  const float ground = plan.GroundAt(x, z);
  if (!plan.IsInside(row, column)) return ground;
  const Vec3 away = plan.Middle(row, column) - Vec3(x, 0, z);
  const bool onProp = std::max(std::abs(away.x), std::abs(away.z)) < CrateSize / 2;
  return onProp ? ground + PropHeight(plan.At(row, column).sign) : ground;
}

class Sheet {
 public:
  Sheet(const Plan& plan, const Catalogue& catalogue) : m_plan(plan), m_catalogue(catalogue) {}

  // Cut into pieces of about a metre, so that shade can change on the way.
  void Add(const Quad& quad, const std::string& color, engine::MeshData& mesh) const {
    const Vec3 normal = engine::Normalized(glm::cross(quad[1] - quad[0], quad[2] - quad[0]));
    const int wide = Steps(quad[0], quad[3]), high = Steps(quad[0], quad[1]);
    const auto first = std::uint32_t(mesh.vertices.size());
    for (int i = 0; i <= wide; i++) {
      const float across = float(i) / float(wide);
      const Vec3 low = glm::mix(quad[0], quad[3], across), top = glm::mix(quad[1], quad[2], across);
      for (int k = 0; k <= high; k++) {
        const Vec3 place = glm::mix(low, top, float(k) / float(high));
        mesh.vertices.push_back({.position = place, .normal = normal, .rgba = Shaded(color, place, normal)});
      }
    }
    const auto row = std::uint32_t(high) + 1;
    for (std::uint32_t i = 0; i < std::uint32_t(wide); i++) {
      for (std::uint32_t k = 0; k < std::uint32_t(high); k++) {
        const std::uint32_t a = first + i * row + k, b = a + 1, c = b + row, d = a + row;
        mesh.indices.insert(mesh.indices.end(), {a, b, c, a, c, d});
      }
    }
  }

  std::uint32_t Shaded(const std::string& color, Vec3 place, Vec3 normal) const {
    engine::Color c = m_catalogue.ColorOf(color);
    const float light = 0.55f + 0.45f * SkyShare(m_plan, place, normal);
    return engine::ToRgba({c.r * light, c.g * light, c.b * light, 0});
  }

 private:
  static int Steps(Vec3 from, Vec3 to) { return std::max(1, int(std::lround(glm::distance(from, to)))); }

  const Plan& m_plan;
  const Catalogue& m_catalogue;
};

std::string FloorColor(const Cell& cell) {
  if (cell.IsWall()) return "#8F97A3";
  if (cell.sign == '~') return "#8FB7BE";
  if (cell.sign == '=') return "#BDB8AA";
  const float height = cell.Floor();
  return height > 2 ? "#E9DDBF" : height > 0.1f ? "#E0D3B4" : "#CFCBBD";
}

Quad TopOf(const Plan& plan, int row, int column) {
  const auto& h = plan.At(row, column).heights;
  const float west = plan.West(column), south = plan.South(row), east = west + CellSize, north = south + CellSize;
  return {Vec3(west, h[SouthWest], south), Vec3(west, h[NorthWest], north), Vec3(east, h[NorthEast], north),
          Vec3(east, h[SouthEast], south)};
}

struct Side {
  int row, column;           // the neighbour there
  Corner left, right;        // ends of the edge, seen from outside
  Corner itsLeft, itsRight;  // the same places, as corners of the neighbour
};
constexpr Side Sides[] = {{0, 1, SouthEast, NorthEast, SouthWest, NorthWest},
                          {0, -1, NorthWest, SouthWest, NorthEast, SouthEast},
                          {-1, 0, NorthEast, NorthWest, SouthEast, SouthWest},
                          {1, 0, SouthWest, SouthEast, NorthWest, NorthEast}};

Vec3 CornerOf(const Plan& plan, int row, int column, Corner corner, float height) {
  const bool east = corner == SouthEast || corner == NorthEast, north = corner == NorthWest || corner == NorthEast;
  return {plan.West(column) + (east ? CellSize : 0), height, plan.South(row) + (north ? CellSize : 0)};
}

// Walls are painted in level bands, one of them in the colour of whoever starts on that side.
struct WallBand {
  float bottom, top;
  const char* color;  // none: the side's
};
constexpr WallBand WallBands[] = {{-WaterDepth, 0.25f, "#7D8796"}, {0.25f, 2.3f, "#D9DCE0"},
                                  {2.3f, 2.8f, nullptr},           {2.8f, 2.9f, "#E0B96E"},
                                  {2.9f, 5.7f, "#C9CFD6"},         {5.7f, WallTop, "#66707E"}};

const char* SideColor(const Plan& plan, int column) {
  const bool isWest = column < plan.Columns() / 2;
  return isWest ? "#C8372C" : "#3B6FC4";
}

// The part of a cell's side that stands above its neighbour.
void AddSides(const Plan& plan, const Sheet& sheet, int row, int column, engine::MeshData& mesh) {
  const Cell& cell = plan.At(row, column);
  for (const Side& side : Sides) {
    const bool last = !plan.IsInside(row + side.row, column + side.column);
    const auto its = last ? std::array<float, 4>{} : plan.At(row + side.row, column + side.column).heights;
    const float left = cell.heights[side.left], right = cell.heights[side.right];
    const float lowLeft = std::min(left, its[side.itsLeft]), lowRight = std::min(right, its[side.itsRight]);
    if (left - lowLeft < 0.01f && right - lowRight < 0.01f) continue;
    const auto band = [&](float bottomLeft, float topLeft, float topRight, float bottomRight, const char* color) {
      sheet.Add(
          {CornerOf(plan, row, column, side.left, bottomLeft), CornerOf(plan, row, column, side.left, topLeft),
           CornerOf(plan, row, column, side.right, topRight), CornerOf(plan, row, column, side.right, bottomRight)},
          color, mesh);
    };
    if (!cell.IsWall()) {
      band(lowLeft, left, right, lowRight, "#C9B88F");
      continue;
    }
    for (const WallBand& part : WallBands) {
      const auto cut = [&](float height, float low, float high) { return std::clamp(height, low, high); };
      const float bottomLeft = cut(part.bottom, lowLeft, left), topLeft = cut(part.top, lowLeft, left);
      const float bottomRight = cut(part.bottom, lowRight, right), topRight = cut(part.top, lowRight, right);
      if (topLeft - bottomLeft + topRight - bottomRight < 0.01f) continue;
      band(bottomLeft, topLeft, topRight, bottomRight, part.color ? part.color : SideColor(plan, column));
    }
  }
}

void AddProp(const Plan& plan, const Shape& prop, Vec3 place, engine::MeshData& mesh) {
  const auto first = std::uint32_t(mesh.vertices.size());
  for (engine::Vertex vertex : prop.mesh.vertices) {
    vertex.position += place;
    const float light = 0.65f + 0.35f * SkyShare(plan, vertex.position + vertex.normal * 0.05f, vertex.normal);
    const auto dim = [&](int shift) { return std::uint32_t(float(vertex.rgba >> shift & 255) * light) << shift; };
    vertex.rgba = dim(0) | dim(8) | dim(16);
    mesh.vertices.push_back(vertex);
  }
  for (const std::uint32_t index : prop.mesh.indices) mesh.indices.push_back(first + index);
}

// Six sides of a box; the hull and the bridges need no more.
std::array<Quad, 6> BoxSides(Vec3 low, Vec3 high) {
  const auto at = [&](int x, int y, int z) { return Vec3(x ? high.x : low.x, y ? high.y : low.y, z ? high.z : low.z); };
  return {Quad{at(0, 1, 0), at(0, 1, 1), at(1, 1, 1), at(1, 1, 0)},
          Quad{at(0, 0, 0), at(1, 0, 0), at(1, 0, 1), at(0, 0, 1)},
          Quad{at(0, 0, 0), at(0, 1, 0), at(1, 1, 0), at(1, 0, 0)},
          Quad{at(1, 0, 1), at(1, 1, 1), at(0, 1, 1), at(0, 0, 1)},
          Quad{at(1, 0, 0), at(1, 1, 0), at(1, 1, 1), at(1, 0, 1)},
          Quad{at(0, 0, 1), at(0, 1, 1), at(0, 1, 0), at(0, 0, 0)}};
}

std::array<Quad, 6> BridgeSides(const Plan& plan, int row, int column) {
  const Vec3 corner(plan.West(column), BridgeHeight, plan.South(row));
  return BoxSides(corner - Vec3(0, BridgeThickness, 0), corner + Vec3(CellSize, 0, CellSize));
}

Shape LoadProp(const char* path, const Catalogue& catalogue, Product& faults) {
  const Source* source = catalogue.Find(path);
  if (source) return BuildShape(ReadJson(*source, faults), path, catalogue, faults);
  faults.Fault(path, "is missing; maps need it");
  return {};
}

class HullBuilder {
 public:
  explicit HullBuilder(const Plan& plan) : m_plan(plan), m_used(std::size_t(plan.Rows() * plan.Columns())) {}

  Hull Build() {
    for (int row = 0; row < m_plan.Rows(); row++) {
      for (int column = 0; column < m_plan.Columns(); column++) {
        if (!IsUsed(row, column)) AddBlock(row, column);
        const char sign = m_plan.At(row, column).sign;
        const Vec3 half(CrateSize / 2, 0, CrateSize / 2), middle = m_plan.Middle(row, column);
        if (const float height = PropHeight(sign); height > 0)
          AddBox(middle - half, middle + half + Vec3(0, height, 0));
        if (sign == '=')
          for (const Quad& side : BridgeSides(m_plan, row, column)) Add(side);
      }
    }
    return std::move(m_hull);
  }

 private:
  std::vector<bool>::reference IsUsed(int row, int column) {
    return m_used[std::size_t(row * m_plan.Columns() + column)];
  }

  // Equal neighbours become one box, a ramp's cell one wedge.
  void AddBlock(int row, int column) {
    const auto& heights = m_plan.At(row, column).heights;
    const bool flat = heights[0] == heights[1] && heights[1] == heights[2] && heights[2] == heights[3];
    int wide = 1, deep = 1;
    const auto joins = [&](int r, int c) {
      return m_plan.IsInside(r, c) && !IsUsed(r, c) && m_plan.At(r, c).heights == heights;
    };
    while (flat && joins(row, column + wide)) wide++;
    const auto rowJoins = [&](int r) {
      for (int c = column; c < column + wide; c++)
        if (!joins(r, c)) return false;
      return true;
    };
    while (flat && rowJoins(row + deep)) deep++;
    for (int r = row; r < row + deep; r++)
      for (int c = column; c < column + wide; c++) IsUsed(r, c) = true;

    const Vec3 low(m_plan.West(column), Underground, m_plan.South(row + deep - 1));
    std::array<Quad, 6> sides = BoxSides(low, low + Vec3(CellSize * float(wide), 1, CellSize * float(deep)));
    for (Quad& side : sides)
      for (Vec3& corner : side)
        if (corner.y > Underground) corner.y = heights[std::size_t(CornerAt(corner, low))];
    for (const Quad& side : sides) Add(side);
  }

  static Corner CornerAt(Vec3 place, Vec3 southWest) {
    const bool east = place.x > southWest.x, north = place.z > southWest.z;
    return north ? (east ? NorthEast : NorthWest) : (east ? SouthEast : SouthWest);
  }

  void AddBox(Vec3 low, Vec3 high) {
    for (const Quad& side : BoxSides(low, high)) Add(side);
  }

  void Add(const Quad& quad) {
    const int first = int(m_hull.points.size());
    m_hull.points.insert(m_hull.points.end(), quad.begin(), quad.end());
    for (const int corner : {0, 1, 2, 0, 2, 3}) m_hull.triangles.push_back(first + corner);
  }

  const Plan& m_plan;
  std::vector<bool> m_used;
  Hull m_hull;
};

}  // namespace

float SkyShare(const Plan& plan, Vec3 place, Vec3 normal) {
  constexpr int Directions = 16;
  constexpr float Distances[] = {0.3f, 0.6f, 1, 1.5f, 2.1f, 2.8f, 3.7f, 5, 7};
  const Vec3 eye = place + normal * 0.15f;
  float sum = 0, most = 0;
  for (int i = 0; i < Directions; i++) {
    const float angle = (float(i) + 0.5f) * 2 * std::numbers::pi_v<float> / Directions;
    const Vec3 towards(std::cos(angle), 0, std::sin(angle));
    const float weight = std::max(0.f, glm::dot(towards, normal)) + std::max(0.2f, normal.y);
    float slope = 0;
    for (const float distance : Distances) {
      const Vec3 there = eye + towards * distance;
      slope = std::max(slope, (TopAt(plan, there.x, there.z) - eye.y) / distance);
    }
    sum += weight * (1 - slope / std::sqrt(1 + slope * slope));
    most += weight;
  }
  return sum / most;
}

std::vector<MapPiece> BuildMapPieces(const Plan& plan, const Catalogue& catalogue, Product& faults) {
  const Sheet sheet(plan, catalogue);
  const Shape crate = LoadProp("shapes/props/Crate.shape", catalogue, faults);
  const Shape pillar = LoadProp("shapes/props/Pillar.shape", catalogue, faults);
  std::map<std::pair<int, int>, engine::MeshData> meshes;
  for (int row = 0; row < plan.Rows(); row++) {
    for (int column = 0; column < plan.Columns(); column++) {
      engine::MeshData& mesh = meshes[{row / CellsInPiece, column / CellsInPiece}];
      const Cell& cell = plan.At(row, column);
      sheet.Add(TopOf(plan, row, column), FloorColor(cell), mesh);
      AddSides(plan, sheet, row, column, mesh);
      if (cell.sign == 'o') AddProp(plan, crate, plan.Middle(row, column), mesh);
      if (cell.sign == 'O') AddProp(plan, pillar, plan.Middle(row, column), mesh);
      if (cell.sign == '=')
        for (const Quad& side : BridgeSides(plan, row, column)) sheet.Add(side, "#E9DDBF", mesh);
    }
  }
  std::vector<MapPiece> pieces;
  for (auto& [place, mesh] : meshes) {
    mesh.FitBounds();
    pieces.push_back({place.second, place.first, std::move(mesh)});
  }
  return pieces;
}

Hull BuildHull(const Plan& plan) { return HullBuilder(plan).Build(); }

}  // namespace make
