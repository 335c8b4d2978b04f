#include "content/make/Plan.h"

#include <algorithm>
#include <cctype>
#include <cmath>

namespace make {

namespace {

constexpr std::string_view Ramps = "><^v", Marks = "BRFTPSJjabcdefgh";
constexpr float SteepestRamp = 1;  // metres for each cell

constexpr Prop Props[] = {
    {'o', "Crate", {1.4f, 1.2f, 1.4f}},    {'O', "Pillar", {1.4f, 2.4f, 1.4f}}, {'K', "Container", {2, 2.6f, 2}},
    {'M', "Machine", {1.8f, 2, 1.8f}},     {'t', "Drums", {1.5f, 1.1f, 1.5f}},  {'-', "Barrier", {2, 1.1f, 0.6f}},
    {'|', "Barrier", {0.6f, 1.1f, 2}, 90},
};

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

// The sign at the twin place. A team's sign becomes the other team's, and the letters of the track go on in the other
// half.
char TwinOf(char sign, bool isTurned, int trackLength) {
  switch (sign) {
    case 'R': return 'B';
    case 'B': return 'R';
    case '>': return '<';
    case '<': return '>';
    case '^': return isTurned ? 'v' : '^';
    case 'v': return isTurned ? '^' : 'v';
  }
  return sign >= 'a' && sign <= 'h' ? char('a' + 2 * trackLength - 1 - (sign - 'a')) : sign;
}

}  // namespace

const Prop* FindProp(char sign) {
  const Prop* prop = std::ranges::find(Props, sign, &Prop::sign);
  return prop == std::end(Props) ? nullptr : prop;
}

Plan::Plan(const Json& text, const std::string& where, Product& faults) : m_where(where), m_faults(faults) {
  if (const std::string mirror = text.value("mirror", ""); !mirror.empty())
    m_twin = mirror == "reflected" ? Twins::Reflected : Twins::Turned;
  auto rows = text.at("plan").get<std::vector<std::string>>();
  for (std::size_t row = 0; row < rows.size(); row++) {
    if (rows[row].size() == rows[0].size()) continue;
    Fault(int(row), int(rows[row].size()), "the row isn't as long as the first");
    rows[row].resize(rows[0].size(), '#');
  }
  if (m_twin != Twins::None) AddTwin(rows);
  Level(rows);
  if (m_twin != Twins::None) EvenOut();
  BuildRamps();
  CollectMarks();
}

void Plan::AddTwin(std::vector<std::string>& rows) const {
  int trackLength = 0;
  for (const std::string& row : rows)
    for (const char sign : row)
      if (sign >= 'a' && sign <= 'h') trackLength = std::max(trackLength, sign - 'a' + 1);
  const std::vector<std::string> west = rows;
  const bool isTurned = m_twin == Twins::Turned;
  for (std::size_t row = 0; row < rows.size(); row++) {
    std::string east = west[isTurned ? rows.size() - 1 - row : row];
    std::ranges::reverse(east);
    for (char& sign : east) sign = TwinOf(sign, isTurned, trackLength);
    rows[row] += east;
  }
}

void Plan::Level(const std::vector<std::string>& rows) {
  m_cells.assign(rows.size(), std::vector<Cell>(rows[0].size()));
  for (int row = 0; row < Rows(); row++) {
    float left = 0;  // height of the last floor in this row: marks and crates stand on it
    for (int column = 0; column < Columns(); column++) {
      Cell& cell = m_cells[std::size_t(row)][std::size_t(column)];
      cell.sign = rows[std::size_t(row)][std::size_t(column)];
      float height = 0;
      if (cell.IsWall())
        height = cell.sign == '#' ? WallTop : ShedTop;
      else if (cell.sign == '~')
        height = -WaterDepth;
      else if (std::isdigit(cell.sign))
        height = left = float(cell.sign - '0');
      else if (cell.sign == '.' || cell.sign == '=')
        left = 0;
      else if (IsMark(cell.sign) || FindProp(cell.sign))
        height = left;
      else if (!IsRamp(cell.sign))
        Fault(row, column, std::string("nothing is drawn as '") + cell.sign + "'");
      cell.heights.fill(height);
      if (cell.IsWall() || cell.IsWater()) left = 0;
    }
  }
}

void Plan::EvenOut() {
  for (int row = 0; row < Rows(); row++)
    for (int column = Columns() / 2; column < Columns(); column++)
      m_cells[std::size_t(row)][std::size_t(column)].heights = At(TwinRow(row), Columns() - 1 - column).heights;
}

void Plan::CollectMarks() {
  for (int row = 0; row < Rows(); row++) {
    for (int column = 0; column < Columns(); column++) {
      const char sign = At(row, column).sign;
      if (!IsMark(sign)) continue;
      // A mark beside its own twin means a single thing between them, as far from one side as from the other.
      const bool isShared = m_twin != Twins::None && std::string_view("PST").find(sign) != std::string_view::npos &&
                            column == Columns() / 2 && At(row, column - 1).sign == sign;
      if (isShared)
        marks[sign].back().position.x = 0;
      else
        marks[sign].push_back({Middle(row, column), PlaceInText(row, column)});
    }
  }
}

void Plan::BuildRamps() {
  for (int row = 0; row < Rows(); row++)
    for (int column = 0; column < Columns(); column++)
      if (IsRamp(At(row, column).sign)) BuildRamp(row, column);
}

// Neighbouring cells with the same sign, like ">>>", share the rise between the floors at both ends.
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

engine::Vec3 Plan::Twin(engine::Vec3 place) const {
  return {-place.x, place.y, m_twin == Twins::Turned ? -place.z : place.z};
}

std::vector<Mark> Plan::Marked(std::string_view signs) const {
  std::vector<Mark> marked;
  for (const char sign : signs)
    if (const auto found = marks.find(sign); found != marks.end())
      marked.insert(marked.end(), found->second.begin(), found->second.end());
  return marked;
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
  if (m_twin != Twins::None && !m_cells.empty() && column >= Columns() / 2) {
    row = TwinRow(row);
    column = Columns() - 1 - column;
  }
  return "row " + std::to_string(row + 1) + ", column " + std::to_string(column + 1);
}

void Plan::Fault(int row, int column, const std::string& what) {
  m_faults.Fault(m_where, PlaceInText(row, column) + ": " + what);
}

}  // namespace make
