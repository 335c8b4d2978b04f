#include "content/make/Tactics.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "content/make/BotPaths.h"
#include "content/make/MapGround.h"
#include "engine/navigation/Navigation.h"

namespace make {

using engine::Vec3;

namespace {

constexpr float RunSpeed = 4.75f;  // metres a second, with a rifle in hand
constexpr float EyeHeight = 1.6f;
constexpr float FarSight = 35;  // farther than most fights
constexpr float Cover = 0.9f;   // metres of height that hide somebody who ducks
constexpr float Never = 1e9f;

template <class... T> std::string Text(const char* format, T... values) {
  char text[256];
  std::snprintf(text, sizeof(text), format, values...);
  return text;
}

class Scout {
 public:
  Scout(const Plan& plan, const Hull& hull) : m_plan(plan), m_hull(hull), m_mesh(hull.points, hull.triangles) {
    for (int row = 0; row < plan.Rows(); row++)
      for (int column = 0; column < plan.Columns(); column++) AddNode(row, column);
  }

  std::vector<std::string> Describe() {
    std::vector<std::string> lines;
    lines.push_back(Text("%zu places to stand", m_nodes.size()));
    DescribeContact(lines);
    DescribeSight(lines);
    DescribeSpawns(lines);
    DescribeMarks(lines);
    DescribeTrack(lines);
    DescribeCover(lines);
    DescribeDeadEnds(lines);
    DescribeBots(lines);
    return lines;
  }

 private:
  struct Node {
    int row, column;
    Vec3 place;
  };

  void AddNode(int row, int column) {
    const Cell& cell = m_plan.At(row, column);
    if (cell.IsWall() || FindProp(cell.sign)) return;
    const Vec3 middle = m_plan.Middle(row, column);
    if (m_mesh.Nearest(middle, 0.6f)) m_nodes.push_back({row, column, middle});
    if (cell.sign == '=') m_nodes.push_back({row, column, Vec3(middle.x, BridgeHeight, middle.z)});
  }

  static std::string Name(const Node& node) { return Text("row %d, column %d", node.row + 1, node.column + 1); }

  bool Sees(Vec3 from, Vec3 to) const {
    from.y += EyeHeight;
    to.y += EyeHeight;
    const int steps = int(glm::distance(from, to) / 0.25f) + 1;
    for (int i = 1; i < steps; i++) {
      const Vec3 at = glm::mix(from, to, float(i) / float(steps));
      if (at.y < TopAt(m_plan, at.x, at.z)) return false;
      if (at.y < BridgeHeight && at.y > BridgeHeight - BridgeThickness && IsBridge(at)) return false;
    }
    return true;
  }

  bool IsBridge(Vec3 at) const {
    const int row = m_plan.RowAt(at.z), column = m_plan.ColumnAt(at.x);
    return m_plan.IsInside(row, column) && m_plan.At(row, column).sign == '=';
  }

  float WayLength(Vec3 from, Vec3 to) const {
    const engine::NavPath path = m_mesh.Plan(from, to);
    if (path.partial || path.corners.empty()) return Never;
    float length = 0;
    for (std::size_t i = 1; i < path.corners.size(); i++) length += glm::distance(path.corners[i - 1], path.corners[i]);
    return length;
  }

  const std::vector<Mark>& Marks(char sign) const {
    static const std::vector<Mark> none;
    const auto found = m_plan.marks.find(sign);
    return found == m_plan.marks.end() ? none : found->second;
  }

  // Seconds that the nearest of a side needs to each node.
  std::vector<float> Times(char side) const {
    std::vector<float> times;
    for (const Node& node : m_nodes) {
      float way = Never;
      for (const Mark& spawn : Marks(side)) way = std::min(way, WayLength(spawn.position, node.place));
      times.push_back(way / RunSpeed);
    }
    return times;
  }

  // The first moment at which somebody may see an enemy, in the north, the middle and the south of the map.
  void DescribeContact(std::vector<std::string>& lines) const {
    const std::vector<float> red = Times('R'), blue = Times('B');
    struct Contact {
      float seconds = Never;
      const Node *red = nullptr, *blue = nullptr;
    };
    Contact lanes[3], far;
    for (std::size_t i = 0; i < m_nodes.size(); i++) {
      for (std::size_t k = 0; k < m_nodes.size(); k++) {
        const float seconds = std::max(red[i], blue[k]);
        const int lane = std::min(2, (m_nodes[i].row + m_nodes[k].row) * 3 / 2 / m_plan.Rows());
        const bool isFar = glm::distance(m_nodes[i].place, m_nodes[k].place) > FarSight;
        Contact& first = isFar ? far : lanes[lane];
        if (seconds < first.seconds && Sees(m_nodes[i].place, m_nodes[k].place))
          first = {seconds, &m_nodes[i], &m_nodes[k]};
      }
    }
    const auto tell = [&](const char* where, const Contact& contact) {
      if (contact.red)
        lines.push_back(Text("first contact %s after %.1f s: ", where, contact.seconds) + Name(*contact.red) +
                        " sees " + Name(*contact.blue));
    };
    tell("in the north", lanes[0]);
    tell("in the middle", lanes[1]);
    tell("in the south", lanes[2]);
    tell("over a long line", far);
  }

  // The longest view of each row's places, where it is too long.
  void DescribeSight(std::vector<std::string>& lines) const {
    int far = 0;
    std::vector<std::pair<float, std::string>> longest(std::size_t(m_plan.Rows()));
    for (std::size_t i = 0; i < m_nodes.size(); i++) {
      for (std::size_t k = i + 1; k < m_nodes.size(); k++) {
        const float away = glm::distance(m_nodes[i].place, m_nodes[k].place);
        if (away < 2 * CellSize) continue;
        auto& known = longest[std::size_t(m_nodes[i].row)];
        if (away <= FarSight && away < known.first && k % 7) continue;
        if (!Sees(m_nodes[i].place, m_nodes[k].place)) continue;
        far += away > FarSight;
        if (away > known.first) known = {away, Name(m_nodes[i]) + " sees " + Name(m_nodes[k])};
      }
    }
    lines.push_back(Text("%d pairs of places see each other over more than %.0f m", far, FarSight));
    for (const auto& [away, text] : longest)
      if (away > FarSight) lines.push_back(Text("  %.0f m: ", away) + text);
  }

  void DescribeSpawns(std::vector<std::string>& lines) const {
    for (const Mark& blue : Marks('B'))
      for (const Mark& red : Marks('R'))
        if (Sees(blue.position, red.position))
          lines.push_back("spawns see each other: " + blue.place + " and " + red.place);
  }

  void DescribeMarks(std::vector<std::string>& lines) const {
    const auto nearest = [&](char side, Vec3 to) {
      float way = Never;
      for (const Mark& spawn : Marks(side)) way = std::min(way, WayLength(spawn.position, to));
      return way;
    };
    for (const char sign : {'P', 'S', 'J', 'j', 'a', 'h'})
      for (const Mark& mark : Marks(sign))
        lines.push_back(Text("%c at %.0f, %.0f: %.0f m from red, %.0f m from blue", sign, mark.position.x,
                             mark.position.z, nearest('R', mark.position), nearest('B', mark.position)));
  }

  // Where the wagon would run into something.
  void DescribeTrack(std::vector<std::string>& lines) const {
    constexpr float HalfWidth = 0.8f, Step = 0.25f;
    std::vector<Vec3> track;
    for (char sign = 'a'; sign <= 'h'; sign++)
      for (const Mark& mark : Marks(sign)) track.push_back(mark.position);
    for (std::size_t i = 1; i < track.size(); i++) {
      const Vec3 way = track[i] - track[i - 1], aside = engine::Normalized(glm::cross(way, Vec3(0, 1, 0))) * HalfWidth;
      const int steps = int(glm::length(way) / Step);
      for (int step = 0; step <= steps; step++) {
        const Vec3 at = track[i - 1] + way * (float(step) / float(steps));
        if (std::max(TopAt(m_plan, at.x + aside.x, at.z + aside.z), TopAt(m_plan, at.x - aside.x, at.z - aside.z)) <
            at.y + 0.3f)
          continue;
        lines.push_back(Text("the track is blocked at %.0f, %.0f", at.x, at.z));
        break;
      }
    }
  }

  float WayToCover(const Node& node) const {
    float nearest = Never;
    constexpr int Reach = 5;
    for (int row = node.row - Reach; row <= node.row + Reach; row++) {
      for (int column = node.column - Reach; column <= node.column + Reach; column++) {
        if (!m_plan.IsInside(row, column)) continue;
        const Vec3 middle = m_plan.Middle(row, column);
        if (TopAt(m_plan, middle.x, middle.z) < node.place.y + Cover) continue;
        nearest = std::min(
            nearest,
            glm::distance(engine::Vec2(middle.x, middle.z), engine::Vec2(node.place.x, node.place.z)) - CellSize / 2);
      }
    }
    return nearest;
  }

  void DescribeCover(std::vector<std::string>& lines) const {
    constexpr float Far = 4;  // half of what lies between two covers
    int open = 0;
    const Node* worst = nullptr;
    float most = 0;
    for (const Node& node : m_nodes) {
      const float way = WayToCover(node);
      open += way > Far;
      if (way > most) most = way, worst = &node;
    }
    lines.push_back(Text("%d places are more than %.0f m from cover, at most %.1f m: ", open, Far, most) +
                    (worst ? Name(*worst) : ""));
  }

  // Where no bot ever comes near on its own.
  void DescribeBots(std::vector<std::string>& lines) const {
    constexpr float Near = 8;
    Product paths;
    MakeBotPaths(m_plan, m_hull, "", "BattleScene", paths);
    std::vector<Vec3> points;
    for (const auto& [name, text] : paths.standards) {
      const Json path = Json::parse(text);
      for (const Json& branch : path.at("branches"))
        for (const Json& point : branch.at("points")) points.push_back({point["x"], point["y"], point["z"]});
    }
    std::vector<const Node*> lonely;
    for (const Node& node : m_nodes)
      if (std::ranges::none_of(points, [&](Vec3 point) { return glm::distance(point, node.place) < Near; }))
        lonely.push_back(&node);
    lines.push_back(Text("%zu places are more than %.0f m from all paths of bots", lonely.size(), Near) +
                    (lonely.empty() ? "" : ": " + Name(*lonely.front()) + " …"));
  }

  // What is cut off when somebody stands in the way.
  void DescribeDeadEnds(std::vector<std::string>& lines) const {
    constexpr std::size_t Pocket = 5;  // as large as a spawn's own corner
    std::vector<std::string> told;
    for (const Node& plug : m_nodes) {
      std::vector<bool> seen(m_nodes.size());
      std::vector<std::vector<std::size_t>> parts;
      for (std::size_t i = 0; i < m_nodes.size(); i++) {
        if (seen[i] || IsPlugged(plug, m_nodes[i])) continue;
        std::vector<std::size_t>& part = parts.emplace_back(1, i);
        seen[i] = true;
        for (std::size_t next = 0; next < part.size(); next++)
          for (const std::size_t k : Neighbours(part[next]))
            if (!seen[k] && !IsPlugged(plug, m_nodes[k])) seen[k] = true, part.push_back(k);
      }
      std::ranges::sort(parts, std::greater(), &std::vector<std::size_t>::size);
      if (parts.size() > 1 && parts[1].size() > Pocket)
        told.push_back(Text("  %zu places end behind ", parts[1].size()) + Name(plug));
    }
    lines.push_back(Text("%zu dead ends", told.size()));
    lines.insert(lines.end(), told.begin(), told.begin() + std::ptrdiff_t(std::min<std::size_t>(told.size(), 8)));
  }

  static bool IsPlugged(const Node& plug, const Node& node) {
    return plug.row == node.row && plug.column == node.column && plug.place.y == node.place.y;
  }

  const std::vector<std::size_t>& Neighbours(std::size_t node) const {
    if (m_neighbours.empty()) FindNeighbours();
    return m_neighbours[node];
  }

  void FindNeighbours() const {
    m_neighbours.resize(m_nodes.size());
    for (std::size_t i = 0; i < m_nodes.size(); i++) {
      for (std::size_t k = 0; k < m_nodes.size(); k++) {
        const Node &a = m_nodes[i], &b = m_nodes[k];
        if (std::abs(a.row - b.row) + std::abs(a.column - b.column) != 1) continue;
        const float way = WayLength(a.place, b.place);
        if (way < 1.5f * CellSize) m_neighbours[i].push_back(k);
      }
    }
  }

  const Plan& m_plan;
  const Hull& m_hull;
  engine::NavMesh m_mesh;
  std::vector<Node> m_nodes;
  mutable std::vector<std::vector<std::size_t>> m_neighbours;
};

}  // namespace

std::vector<std::string> DescribeTactics(const Plan& plan, const Hull& hull) { return Scout(plan, hull).Describe(); }

}  // namespace make
