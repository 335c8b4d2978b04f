#include "content/make/MapMesh.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "content/make/MapGround.h"
#include "content/make/MapLight.h"
#include "content/make/MapShapes.h"

namespace make {

using engine::Color;
using engine::MeshData;
using engine::Vec3;

namespace {

constexpr int CellsInPiece = 4;
constexpr float LineWidth = 0.18f, LineHeight = 0.012f;  // metres, for lines on the ground
constexpr float Step = 0.3f;                             // metres: an edge lower than this gets no line

Color Scaled(const Color& c, float by) {
  return {std::min(c.r * by, 1.f), std::min(c.g * by, 1.f), std::min(c.b * by, 1.f)};
}
std::uint32_t Chance(int row, int column) {
  return (std::uint32_t(row) * 73856093u ^ std::uint32_t(column) * 19349663u) * 2654435761u;
}
// Makes the colour a little lighter or darker, so that neighbouring slabs differ.
Color Worn(const Color& color, int row, int column) {
  return Scaled(color, 0.965f + 0.07f * float(Chance(row, column) >> 24) / 255);
}

struct Side {
  int row, column;           // from the cell to its neighbour on this side
  Corner left, right;        // ends of the edge, seen from outside
  Corner itsLeft, itsRight;  // the same places, as corners of the neighbour
  float turn;                // degrees, for what hangs on this side
};
constexpr Side Sides[] = {{0, 1, SouthEast, NorthEast, SouthWest, NorthWest, 90},
                          {0, -1, NorthWest, SouthWest, NorthEast, SouthEast, -90},
                          {-1, 0, NorthEast, NorthWest, SouthEast, SouthWest, 0},
                          {1, 0, SouthWest, SouthEast, NorthWest, NorthEast, 180}};

enum class Paint { Plinth, Wall, Upper, Band, Line, Shed, Cornice };
struct WallBand {
  float bottom, top;
  Paint paint;
};
constexpr WallBand WallBands[] = {{-WaterDepth, 0.3f, Paint::Plinth}, {0.3f, 2.3f, Paint::Wall},
                                  {2.3f, 2.8f, Paint::Band},          {2.8f, 2.9f, Paint::Line},
                                  {2.9f, 5.7f, Paint::Upper},         {5.7f, WallTop, Paint::Cornice}};
constexpr WallBand ShedBands[] = {
    {-WaterDepth, 0.3f, Paint::Plinth}, {0.3f, 3.75f, Paint::Shed}, {3.75f, ShedTop, Paint::Cornice}};

class Painter {
 public:
  Painter(const Plan& plan, const MapStyle& style, const Catalogue& catalogue, Product& faults)
      : m_plan(plan), m_style(style), m_props(catalogue, faults), m_edge(catalogue.ColorOf("#F2C14E")),
        m_dark(catalogue.ColorOf("#5B6472")), m_light(catalogue.ColorOf("#F1E6CB")) {}

  std::vector<MapPiece> Paint() {
    for (int row = 0; row < m_plan.Rows(); row++) {
      for (int column = 0; column < m_plan.Columns(); column++) {
        AddGround(row, column);
        AddSides(row, column);
        if (const Prop* prop = FindProp(m_plan.At(row, column).sign))
          AddShape(prop->shape, m_plan.Middle(row, column), prop->turn, m_style.At(row, column).paint,
                   MeshAt(row, column));
      }
    }
    AddTrack();
    for (const Thing& thing : m_style.things)
      AddShape(thing.shape, thing.position, thing.turn, thing.paint,
               MeshAt(m_plan.RowAt(thing.position.z), m_plan.ColumnAt(thing.position.x)));
    const MapLight light(m_plan, m_style.sun, std::move(m_lamps));
    std::vector<MapPiece> pieces;
    for (auto& [place, mesh] : m_meshes) {
      Append(m_ground[place], mesh);
      light.ShineOn(mesh);
      auto [lit, shaded] = light.Divide(mesh);
      pieces.push_back({place.second, place.first, std::move(lit), std::move(shaded)});
    }
    return pieces;
  }

 private:
  using Pieces = std::map<std::pair<int, int>, MeshData>;
  MeshData& MeshAt(int row, int column, Pieces& pieces) {
    row = std::clamp(row, 0, m_plan.Rows() - 1);
    column = std::clamp(column, 0, m_plan.Columns() - 1);
    return pieces[{row / CellsInPiece, column / CellsInPiece}];
  }
  MeshData& MeshAt(int row, int column) { return MeshAt(row, column, m_meshes); }

  // Each metre upwards is lighter: so one sees how high something is.
  Color GroundColor(int row, int column) const {
    const Cell& cell = m_plan.At(row, column);
    const Area& area = m_style.At(row, column);
    if (cell.IsWall()) return m_dark;
    return engine::Lerp(area.floor, m_light, (0.2f + 0.12f * cell.Floor()) * (cell.Floor() > 0.1f));
  }

  void AddGround(int row, int column) {
    const Cell& cell = m_plan.At(row, column);
    const auto& h = cell.heights;
    const float west = m_plan.West(column), south = m_plan.South(row);
    const auto top = [&](float left, float right, float low, float high, float above) {
      const auto at = [&](float x, float z) {
        const float y =
            std::lerp(std::lerp(h[SouthWest], h[SouthEast], x), std::lerp(h[NorthWest], h[NorthEast], x), z);
        return Vec3(west + x * CellSize, y + above, south + z * CellSize);
      };
      return Quad{at(left, low), at(left, high), at(right, high), at(right, low)};
    };
    MeshData &ground = MeshAt(row, column, m_ground), &mesh = MeshAt(row, column);
    AddQuad(top(0, 1, 0, 1, 0), Worn(GroundColor(row, column), row, column), ground);
    if (cell.sign == '=')
      for (const Quad& side : BridgeSides(m_plan, row, column)) AddQuad(side, m_light, ground);
    const bool isEastWest = cell.sign == '<' || cell.sign == '>';
    if (isEastWest || cell.sign == '^' || cell.sign == 'v') {
      constexpr int Cleats = 4;
      for (int i = 0; i < Cleats; i++) {
        const float from = (float(i) + 0.38f) / Cleats, to = (float(i) + 0.62f) / Cleats;
        const Quad cleat = isEastWest ? top(from, to, 0, 1, LineHeight) : top(0, 1, from, to, LineHeight);
        AddQuad(cleat, Scaled(m_edge, 0.8f), mesh);
      }
    }
  }

  Vec3 CornerOf(int row, int column, Corner corner, float height) const {
    const bool east = corner == SouthEast || corner == NorthEast, north = corner == NorthWest || corner == NorthEast;
    return {m_plan.West(column) + (east ? CellSize : 0), height, m_plan.South(row) + (north ? CellSize : 0)};
  }

  void AddSides(int row, int column) {
    const Cell& cell = m_plan.At(row, column);
    for (const Side& side : Sides) {
      const int r = row + side.row, c = column + side.column;
      const auto its = m_plan.IsInside(r, c) ? m_plan.At(r, c).heights : std::array<float, 4>{};
      const float left = cell.heights[side.left], right = cell.heights[side.right];
      const float lowLeft = std::min(left, its[side.itsLeft]), lowRight = std::min(right, its[side.itsRight]);
      if (!cell.IsWall()) AddEdge(row, column, side);
      if (left - lowLeft < 0.01f && right - lowRight < 0.01f) continue;
      const auto band = [&](float bottom, float top, const Color& color) {
        const float bottomLeft = std::clamp(bottom, lowLeft, left), topLeft = std::clamp(top, lowLeft, left);
        const float bottomRight = std::clamp(bottom, lowRight, right), topRight = std::clamp(top, lowRight, right);
        if (topLeft - bottomLeft + topRight - bottomRight < 0.01f) return;
        AddQuad({CornerOf(row, column, side.left, bottomLeft), CornerOf(row, column, side.left, topLeft),
                 CornerOf(row, column, side.right, topRight), CornerOf(row, column, side.right, bottomRight)},
                color, MeshAt(row, column, m_ground));
      };
      const Area& area = m_style.At(std::clamp(r, 0, m_plan.Rows() - 1), std::clamp(c, 0, m_plan.Columns() - 1));
      if (!cell.IsWall()) {
        band(-WaterDepth, WallTop, Worn(area.ledge, row, column));
        continue;
      }
      const std::span<const WallBand> bands = cell.sign == '#' ? std::span<const WallBand>(WallBands) : ShedBands;
      for (const WallBand& part : bands) band(part.bottom, part.top, WallColor(part.paint, area, row, column));
      if (m_plan.IsInside(r, c) && !m_plan.At(r, c).IsWall()) AddTexture(row, column, side, area);
      if (m_plan.IsInside(r, c) && !m_plan.At(r, c).IsWall()) AddPanel(row, column, side, area);
    }
  }

  Color WallColor(enum Paint paint, const Area& area, int row, int column) const {
    switch (paint) {
      case Paint::Plinth: return m_dark;
      case Paint::Wall: return Worn(area.wall, row, column);
      case Paint::Upper: return Worn(Scaled(area.wall, 0.94f), column, row);
      case Paint::Band: return area.band;
      case Paint::Line: return m_light;
      case Paint::Shed: return Worn(area.shed, row, column);
      default: return Scaled(m_dark, 0.85f);
    }
  }

  // Sheds are of ribbed metal; here and there bricks show through a wall's plaster.
  void AddTexture(int row, int column, const Side& side, const Area& area) {
    constexpr float Above = 0.015f;
    const Vec3 left = CornerOf(row, column, side.left, 0), out(float(side.column), 0, -float(side.row));
    const Vec3 along = (CornerOf(row, column, side.right, 0) - left) / CellSize;
    const float floor = m_plan.At(row + side.row, column + side.column).Floor();
    const auto add = [&](float x, float y, float width, float height, const Color& color) {
      const Vec3 low = left + along * x + out * Above + Vec3(0, y, 0), up(0, height, 0);
      AddQuad({low, low + up, low + up + along * width, low + along * width}, color, MeshAt(row, column));
    };
    if (m_plan.At(row, column).sign != '#') {
      const Color rib = Scaled(WallColor(Paint::Shed, area, row, column), 0.88f);
      for (float x = 0.125f; x < CellSize; x += 0.5f) add(x, floor + 0.3f, 0.25f, ShedBands[1].top - 0.3f - floor, rib);
      return;
    }
    const std::uint32_t chance = Chance(row, column + int(side.turn));
    const bool isWhole = (chance & 6) == 0;
    if (isWhole) return;
    const Color brick = engine::Lerp(WallColor(Paint::Wall, area, row, column), area.band, 0.25f);
    const float from = 0.4f * float(chance >> 24) / 255,
                low = (chance & 1 && floor < 0.1f ? 0.5f : 3.3f) + float(chance >> 16 & 255) / 255;
    for (const auto& [x, y] : {std::pair(0.f, 0.f), {0.52f, 0.f}, {0.26f, 0.26f}, {0.78f, 0.26f}, {0.52f, 0.52f}})
      add(from + x, low + y, 0.46f, 0.2f, brick);
  }

  // Paints a line where somebody could fall.
  void AddEdge(int row, int column, const Side& side) {
    const int r = row + side.row, c = column + side.column;
    if (!m_plan.IsInside(r, c)) return;
    const auto ground = [](const Cell& cell, Corner corner) {
      return cell.sign == '=' ? BridgeHeight : cell.heights[corner];
    };
    const Cell &here = m_plan.At(row, column), &there = m_plan.At(r, c);
    const float left = ground(here, side.left), right = ground(here, side.right);
    if (std::max(left - ground(there, side.itsLeft), right - ground(there, side.itsRight)) < Step) return;
    const Vec3 a = CornerOf(row, column, side.left, left + LineHeight);
    const Vec3 b = CornerOf(row, column, side.right, right + LineHeight);
    const Vec3 inwards = Vec3(-float(side.column), 0, float(side.row)) * LineWidth;
    AddQuad({a, a + inwards, b + inwards, b}, m_edge, MeshAt(row, column));
  }

  // Lays rails for the wagon.
  void AddTrack() {
    constexpr float Gauge = 0.55f, Rail = 0.07f, Sleeper = 0.85f, Apart = 0.7f, SleeperWidth = 0.24f;
    std::vector<Vec3> track;
    for (const Mark& mark : m_plan.Marked(Track)) track.push_back(mark.position);
    const auto rightOf = [](Vec3 way) { return engine::Normalized(Vec3(way.z, 0, -way.x)); };
    // How far aside the rails lie at a point of the track: at a bend so far that the rails of both parts meet.
    const auto asideAt = [&](std::size_t i) {
      const Vec3 before = rightOf(track[i] - track[i ? i - 1 : i]),
                 after = rightOf(track[std::min(i + 1, track.size() - 1)] - track[i]);
      const Vec3 middle = engine::Normalized(before + after);
      return middle / std::max(0.5f, std::max(glm::dot(middle, before), glm::dot(middle, after)));
    };
    for (std::size_t i = 1; i < track.size(); i++) {
      const Vec3 from = track[i - 1], way = track[i] - from, along = engine::Normalized(way), right = rightOf(way);
      MeshData& mesh = MeshAt(m_plan.RowAt(from.z), m_plan.ColumnAt(from.x));
      for (float at = 0; at < glm::length(way); at += Apart) {
        const Vec3 start = from + along * at + Vec3(0, LineHeight, 0), end = start + along * SleeperWidth;
        AddQuad({start - right * Sleeper, end - right * Sleeper, end + right * Sleeper, start + right * Sleeper},
                Scaled(m_dark, 0.8f), mesh);
      }
      for (const float side : {-Gauge, Gauge}) {
        const auto rail = [&](std::size_t point, float edge) {
          return track[point] + asideAt(point) * (side + edge) + Vec3(0, 3 * LineHeight, 0);
        };
        AddQuad({rail(i - 1, -Rail), rail(i, -Rail), rail(i, Rail), rail(i - 1, Rail)}, m_light, mesh);
      }
    }
  }

  // Hangs a panel on the wall there, if it fits.
  void AddPanel(int row, int column, const Side& side, const Area& area) {
    if (area.panels.empty()) return;
    const Cell &wall = m_plan.At(row, column), &front = m_plan.At(row + side.row, column + side.column);
    const std::string& name = area.panels[std::size_t(side.row ? column : row) % area.panels.size()];
    if (name.empty() || FindProp(front.sign)) return;
    const float floor = std::max({front.heights[0], front.heights[1], front.heights[2], front.heights[3], 0.f});
    if (floor + m_props.Find(name).mesh.bounds.max.y > wall.Floor()) return;
    const Vec3 middle = (CornerOf(row, column, side.left, floor) + CornerOf(row, column, side.right, floor)) / 2.f;
    AddShape(name, middle, side.turn, area.paint, MeshAt(row, column));
  }

  // Parts that take paint get their own colour times `paint`; the others keep theirs.
  void AddShape(const std::string& name, Vec3 at, float degrees, const Color& paint, MeshData& mesh) {
    const Shape& shape = m_props.Find(name);
    MeshData placed = Placed(shape.mesh, at, degrees);
    for (engine::Vertex& vertex : placed.vertices) {
      Color own = engine::FromRgba(vertex.rgba);
      if (own.a > 0) own = {own.r * paint.r, own.g * paint.g, own.b * paint.b};
      const float light = 0.65f + 0.35f * SkyShare(m_plan, vertex.position + vertex.normal * 0.05f, vertex.normal);
      vertex.rgba = WithLight(own, light);
    }
    Append(placed, mesh);
    if (const auto lamp = shape.points.find("lamp"); lamp != shape.points.end())
      m_lamps.push_back(at + engine::FromEuler({0, degrees, 0}) * lamp->second);
  }

  static std::uint32_t WithLight(const Color& c, float light) {
    return engine::ToRgba({c.r * light, c.g * light, c.b * light, 0});
  }

  void AddQuad(const Quad& quad, const Color& color, MeshData& mesh) const {
    const Vec3 normal = engine::Normalized(glm::cross(quad[1] - quad[0], quad[2] - quad[0]));
    const auto first = std::uint32_t(mesh.vertices.size());
    float light[4];
    for (int i = 0; i < 4; i++) {
      light[i] = 0.55f + 0.45f * SkyShare(m_plan, quad[std::size_t(i)], normal);
      mesh.vertices.push_back({.position = quad[std::size_t(i)], .normal = normal, .rgba = WithLight(color, light[i])});
    }
    // The face is cut from one lighter corner to the other, so that a single dark corner darkens only one triangle.
    const std::uint32_t turn = light[0] + light[2] < light[1] + light[3];
    for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + (corner + turn) % 4);
  }

  const Plan& m_plan;
  const MapStyle& m_style;
  PropShapes m_props;
  Color m_edge, m_dark, m_light;
  Pieces m_meshes;  // things: drawn first, since walls and ground lie behind them
  Pieces m_ground;  // walls and ground
  std::vector<Vec3> m_lamps;
};

}  // namespace

std::vector<MapPiece> BuildMapPieces(const Plan& plan, const MapStyle& style, const Catalogue& catalogue,
                                     Product& faults) {
  return Painter(plan, style, catalogue, faults).Paint();
}

}  // namespace make
