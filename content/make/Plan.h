// A map as its plan draws it: one character for each cell, north at the top.
#pragma once
#include <array>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "content/make/Maker.h"
#include "engine/core/Math.h"

namespace make {

constexpr float CellSize = 2, WallTop = 6, ShedTop = 4, BridgeHeight = 3, BridgeThickness = 0.3f;
constexpr float WaterDepth = 0.25f;  // players wade in it, and could climb out of nothing deeper
constexpr float PlayerRoot = 0.9f;   // in battles a player's position is at half their height

// What one takes cover behind. It stands in the middle of its cell.
struct Prop {
  char sign;
  const char* shape;  // below shapes/props
  engine::Vec3 size;  // metres: the box that stops shots and feet
  float turn = 0;     // degrees about the vertical axis
};
const Prop* FindProp(char sign);  // null: nothing stands on cells with this sign

enum Corner { SouthWest, SouthEast, NorthEast, NorthWest };

struct Cell {
  char sign = '#';
  std::array<float, 4> heights{};  // of the ground at its corners
  float Floor() const { return (heights[0] + heights[1] + heights[2] + heights[3]) / 4; }
  bool IsWall() const { return sign == '#' || sign == 'H'; }
  bool IsWater() const { return sign == '~'; }
};

// Letters in plans. B, R and F are spawns of the blue team, of the red one, and of players without a team.
constexpr std::string_view Spawns = "BRF", Track = "abcdefgh";

struct Mark {
  engine::Vec3 position{0};  // on the floor
  std::string place;         // in the text: "row 2, column 3"
};

// A battle's scene is named after its map; other plans name their scene.
inline std::string SceneOf(const Source& plan, const Json& text) {
  return text.value("scene", "BattleScene_" + std::string(plan.Name()));
}

class Plan {
 public:
  // What can't be built becomes a fault with row and column. The plan may be used only if there was none.
  Plan(const Json&, const std::string& where, Product& faults);

  int Rows() const { return int(m_cells.size()); }
  int Columns() const { return int(m_cells[0].size()); }
  const Cell& At(int row, int column) const { return m_cells[std::size_t(row)][std::size_t(column)]; }
  bool IsInside(int row, int column) const { return row >= 0 && column >= 0 && row < Rows() && column < Columns(); }

  // West and south edge of a cell.
  float West(int column) const { return (float(column) - float(Columns()) / 2) * CellSize; }
  float South(int row) const { return (float(Rows()) / 2 - float(row) - 1) * CellSize; }
  engine::Vec3 Middle(int row, int column) const;
  int ColumnAt(float x) const { return int(std::floor(x / CellSize + float(Columns()) / 2)); }
  int RowAt(float z) const { return int(std::floor(float(Rows()) / 2 - z / CellSize)); }

  // The place in the map's other half that looks the same as this one.
  engine::Vec3 Twin(engine::Vec3 place) const;
  bool HasTwin() const { return m_twin != Twins::None; }

  // The height of the ground at a place, walls and water included, props not. Outside the map: that of a wall.
  float GroundAt(float x, float z) const;

  std::map<char, std::vector<Mark>> marks;  // row by row
  std::vector<Mark> Marked(std::string_view signs) const;

 private:
  int TwinRow(int row) const { return m_twin == Twins::Turned ? Rows() - 1 - row : row; }
  void AddTwin(std::vector<std::string>& rows) const;
  void Level(const std::vector<std::string>& rows);
  void EvenOut();  // what stands in the eastern half stands as high as its twin
  void BuildRamps();
  void BuildRamp(int row, int column);
  void CollectMarks();
  // Where the cell stands in the text: "row 2, column 3". A cell of the eastern half has the place of its western twin,
  // since only the western half is written.
  std::string PlaceInText(int row, int column) const;
  void Fault(int row, int column, const std::string& what);

  const std::string& m_where;
  Product& m_faults;
  enum class Twins { None, Turned, Reflected } m_twin = Twins::None;  // what the eastern half is to the western
  std::vector<std::vector<Cell>> m_cells;
};

}  // namespace make
