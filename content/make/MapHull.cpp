#include "content/make/MapGround.h"
#include "content/make/MapMesh.h"
#include "content/make/MapShapes.h"

namespace make {

using engine::MeshData;
using engine::Vec3;

namespace {

constexpr float Underground = -1;
constexpr float Flat = 0.3f;  // metres; what is lower, like paint on the ground, casts no shadow

bool IsOf(Ground ground, const Cell& cell) {
  if (ground == Ground::Walls) return cell.IsWall();
  return ground == Ground::All || cell.IsWater() == (ground == Ground::Wet);
}

class HullBuilder {
 public:
  // `slimmer`: metres that things lose on each side if they don't fill their cell.
  explicit HullBuilder(const Plan& plan, float slimmer = 0)
      : m_plan(plan), m_slimmer(slimmer), m_used(std::size_t(plan.Rows() * plan.Columns())) {}

  Hull BuildWater() {
    for (int row = 0; row < m_plan.Rows(); row++) {
      for (int column = 0; column < m_plan.Columns(); column++) {
        if (!m_plan.At(row, column).IsWater()) continue;
        const float west = m_plan.West(column), south = m_plan.South(row);
        const float east = west + CellSize, north = south + CellSize;
        Add({Vec3(west, 0, south), Vec3(west, 0, north), Vec3(east, 0, north), Vec3(east, 0, south)});
      }
    }
    return std::move(m_hull);
  }

  Hull Build(Ground wanted = Ground::All) {
    for (int row = 0; row < m_plan.Rows(); row++) {
      for (int column = 0; column < m_plan.Columns(); column++) {
        const Cell& cell = m_plan.At(row, column);
        if (!IsOf(wanted, cell)) continue;
        if (!IsUsed(row, column)) AddBlock(row, column);
        if (const Prop* prop = FindProp(cell.sign)) {
          const Vec3 middle = m_plan.Middle(row, column), half(HalfOf(prop->size.x), 0, HalfOf(prop->size.z));
          AddBox(middle - half, middle + half + Vec3(0, prop->size.y - m_slimmer, 0));
        }
        if (cell.sign == '=')
          for (const Quad& side : BridgeSides(m_plan, row, column)) Add(side);
      }
    }
    return std::move(m_hull);
  }

 private:
  float HalfOf(float side) const { return side / 2 - (side < CellSize ? m_slimmer : 0); }

  std::vector<bool>::reference IsUsed(int row, int column) {
    return m_used[std::size_t(row * m_plan.Columns() + column)];
  }

  // Neighbouring cells of the same height become one box, a ramp's cell becomes a wedge.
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
    if (flat)
      m_hull.blocks.push_back(
          {{low.x, 0, low.z}, low + Vec3(CellSize * float(wide), heights[0] - Underground, CellSize * float(deep))});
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
  float m_slimmer;
  std::vector<bool> m_used;
  Hull m_hull;
};

}  // namespace

Hull BuildHull(const Plan& plan, Ground wanted) { return HullBuilder(plan).Build(wanted); }
Hull BuildWater(const Plan& plan) { return HullBuilder(plan).BuildWater(); }

MeshData ToMesh(const Hull& hull) {
  MeshData mesh;
  for (const Vec3 point : hull.points) mesh.vertices.push_back({.position = point});
  mesh.indices.assign(hull.triangles.begin(), hull.triangles.end());
  mesh.FitBounds();
  return mesh;
}

MeshData BuildShade(const Plan& plan, const MapStyle& style, const Catalogue& catalogue, Product& faults) {
  // Metres. Things cast the shadow of a smaller box than the one that people meet: else they would shade their own
  // sides.
  constexpr float Slimmer = 0.1f;
  const Hull hull = HullBuilder(plan, Slimmer).Build();
  MeshData mesh = ToMesh(hull);
  mesh.indices.clear();
  for (std::size_t i = 0; i < hull.triangles.size(); i += 3) {  // leaves out the ground: nothing lies in its shadow
    const auto at = [&](std::size_t corner) { return std::size_t(hull.triangles[i + corner]); };
    if (std::max({hull.points[at(0)].y, hull.points[at(1)].y, hull.points[at(2)].y}) < 0.01f) continue;
    for (const std::size_t corner : {0, 1, 2}) mesh.indices.push_back(std::uint32_t(at(corner)));
  }
  PropShapes shapes(catalogue, faults);
  for (const Thing& thing : style.things) {
    const MeshData& shape = shapes.Find(thing.shape).mesh;
    const bool isInside = plan.IsInside(plan.RowAt(thing.position.z), plan.ColumnAt(thing.position.x));
    if (isInside && shape.bounds.max.y > Flat) Append(Placed(shape, thing.position, thing.turn), mesh);
  }
  // The body for shadows lies a little behind what is seen: else lit sides would shade themselves.
  for (engine::Vertex& vertex : mesh.vertices) vertex.position += SunDirection(style.sun) * 0.12f;
  mesh.FitBounds();
  return mesh;
}

}  // namespace make
