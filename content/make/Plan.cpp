#include "content/make/Plan.h"

#include <algorithm>
#include <cctype>
#include <cmath>

namespace make {

namespace {

constexpr std::string_view Ramps = "><^v", Marks = "BRPSJjabcdefgh";
constexpr float SteepestRamp = 1;  // metres for each cell

bool IsRamp(char sign) { return Ramps.find(sign) != Ramps.npos; }
bool IsMark(char sign) { return Marks.find(sign) != Marks.npos; }

struct Step {
  int row = 0, column = 0;
};
Step Uphill(char sign) {
  switch (sign) {
    case '>': return {0, 1};
    case '<': return {0, -1};
    case '^': return {-1, 0};
    default: return {1, 0};
  }
}

// What stands there once the plan is turned by half: the other team's, and the track goes on.
char Turned(char sign, int trackLength) {
  switch (sign) {
    case 'R': return 'B';
    case 'B': return 'R';
    case '>': return '<';
    case '<': return '>';
    case '^': return 'v';
    case 'v': return '^';
  }
  return sign >= 'a' && sign <= 'h' ? char('a' + 2 * trackLength - 1 - (sign - 'a')) : sign;
}

}  // namespace

Plan::Plan(const Json& text, const std::string& where, Product& faults)
    : m_where(where), m_faults(faults), m_isMirrored(text.value("mirror", false)) {
  auto rows = text.at("plan").get<std::vector<std::string>>();
  for (std::size_t row = 0; row < rows.size(); row++) {
    if (rows[row].size() == rows[0].size()) continue;
    Fault(int(row), int(rows[row].size()), "the row isn't as long as the first");
    rows[row].resize(rows[0].size(), '#');
  }
  if (m_isMirrored) Mirror(rows);
  Level(rows);
  if (m_isMirrored) EvenOut();
  BuildRamps();
  CollectMarks();
}

void Plan::Mirror(std::vector<std::string>& rows) const {
  int trackLength = 0;
  for (const std::string& row : rows)
    for (const char sign : row)
      if (sign >= 'a' && sign <= 'h') trackLength = std::max(trackLength, sign - 'a' + 1);
  const std::vector<std::string> west = rows;
  for (std::size_t row = 0; row < rows.size(); row++) {
    std::string east = west[rows.size() - 1 - row];
    std::ranges::reverse(east);
    for (char& sign : east) sign = Turned(sign, trackLength);
    rows[row] += east;
  }
}

void Plan::Level(const std::vector<std::string>& rows) {
  m_cells.assign(rows.size(), std::vector<Cell>(rows[0].size()));
  for (int row = 0; row < Rows(); row++) {
    float left = 0;  // floor of the last cell that had one: marks and crates stand on it
    for (int column = 0; column < Columns(); column++) {
      Cell& cell = m_cells[std::size_t(row)][std::size_t(column)];
      cell.sign = rows[std::size_t(row)][std::size_t(column)];
      float height = 0;
      if (cell.IsWall())
        height = WallTop;
      else if (cell.sign == '~')
        height = -WaterDepth;
      else if (std::isdigit(cell.sign))
        height = left = float(cell.sign - '0');
      else if (cell.sign == '.' || cell.sign == '=')
        left = 0;
      else if (IsMark(cell.sign) || cell.sign == 'o' || cell.sign == 'O')
        height = left;
      else if (!IsRamp(cell.sign))
        Fault(row, column, std::string("nothing is drawn as '") + cell.sign + "'");
      cell.heights.fill(height);
      if (cell.IsWall() || cell.sign == '~') left = 0;
    }
  }
}

void Plan::EvenOut() {
  for (int row = 0; row < Rows(); row++)
    for (int column = Columns() / 2; column < Columns(); column++)
      m_cells[std::size_t(row)][std::size_t(column)].heights = At(Rows() - 1 - row, Columns() - 1 - column).heights;
}

void Plan::CollectMarks() {
  for (int row = 0; row < Rows(); row++)
    for (int column = 0; column < Columns(); column++)
      if (const char sign = At(row, column).sign; IsMark(sign))
        marks[sign].push_back({Middle(row, column), PlaceInText(row, column)});
}

void Plan::BuildRamps() {
  for (int row = 0; row < Rows(); row++)
    for (int column = 0; column < Columns(); column++)
      if (IsRamp(At(row, column).sign)) BuildRamp(row, column);
}

// A row of equal signs shares the rise between what lies before and behind it.
void Plan::BuildRamp(int row, int column) {
  Cell& cell = m_cells[std::size_t(row)][std::size_t(column)];
  const Step up = Uphill(cell.sign);
  const auto lengthTowards = [&](int direction) {
    int length = 1;
    while (IsInside(row + up.row * direction * length, column + up.column * direction * length) &&
           At(row + up.row * direction * length, column + up.column * direction * length).sign == cell.sign)
      length++;
    return length;
  };
  const int above = lengthTowards(1), below = lengthTowards(-1), length = above + below - 1;
  const Step top{row + up.row * above, column + up.column * above},
      foot{row - up.row * below, column - up.column * below};
  if (!IsInside(top.row, top.column) || !IsInside(foot.row, foot.column))
    return Fault(row, column, "the ramp leaves the map");
  const Cell &high = At(top.row, top.column), &low = At(foot.row, foot.column);
  if (high.IsWall() || low.IsWall() || IsRamp(high.sign) || IsRamp(low.sign) || high.Floor() <= low.Floor())
    return Fault(row, column, "the ramp leads nowhere");
  const float rise = (high.Floor() - low.Floor()) / float(length);
  if (rise > SteepestRamp) Fault(row, column, "the ramp is steeper than a metre for each cell");

  const float from = low.Floor() + rise * float(below - 1), to = from + rise;
  switch (cell.sign) {
    case '>': cell.heights = {from, to, to, from}; break;
    case '<': cell.heights = {to, from, from, to}; break;
    case '^': cell.heights = {from, from, to, to}; break;
    default: cell.heights = {to, to, from, from}; break;
  }
}

engine::Vec3 Plan::Middle(int row, int column) const {
  return {West(column) + CellSize / 2, At(row, column).Floor(), South(row) + CellSize / 2};
}

float Plan::GroundAt(float x, float z) const {
  const float column = x / CellSize + float(Columns()) / 2, row = float(Rows()) / 2 - z / CellSize;
  const int c = int(std::floor(column)), r = int(std::floor(row));
  if (!IsInside(r, c)) return WallTop;
  const auto& h = At(r, c).heights;
  const float east = column - float(c), north = 1 - (row - float(r));
  return std::lerp(std::lerp(h[SouthWest], h[SouthEast], east), std::lerp(h[NorthWest], h[NorthEast], east), north);
}

std::string Plan::PlaceInText(int row, int column) const {
  if (m_isMirrored && !m_cells.empty() && column >= Columns() / 2) {
    row = Rows() - 1 - row;
    column = Columns() - 1 - column;
  }
  return "row " + std::to_string(row + 1) + ", column " + std::to_string(column + 1);
}

void Plan::Fault(int row, int column, const std::string& what) {
  m_faults.Fault(m_where, PlaceInText(row, column) + ": " + what);
}

}  // namespace make
