#include "content/make/Tactics.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "content/make/BotPaths.h"
#include "content/make/MapGround.h"
#include "content/make/Outlook.h"
#include "engine/navigation/Navigation.h"

namespace make {

using engine::Vec3;

namespace {

constexpr float RunSpeed = 4.75f;  // metres a second, with a rifle in hand
constexpr float FarSight = 35;     // metres: farther than most fights
constexpr float Cover = 0.9f;      // metres of height that hide somebody who ducks
constexpr float Never = 1e9f;

struct Node {
  int row, column;
  Vec3 place;
  std::string Name() const { return "row " + std::to_string(row + 1) + ", column " + std::to_string(column + 1); }
};

class Scout {
 public:
  explicit Scout(const Plan& plan) : m_plan(plan), m_hull(BuildHull(plan)), m_mesh(m_hull.points, m_hull.triangles) {
    for (int row = 0; row < plan.Rows(); row++)
      for (int column = 0; column < plan.Columns(); column++) AddNode(row, column);
  }

  void Tell() const {
    std::printf("  %zu places to stand\n", m_nodes.size());
    TellContact();
    TellAlone();
    TellSight();
    TellMarks();
    TellTrack();
    TellCover();
    TellDeadEnds();
    TellBots();
  }

 private:
  void AddNode(int row, int column) {
    const Cell& cell = m_plan.At(row, column);
    if (cell.IsWall() || FindProp(cell.sign)) return;
    const Vec3 middle = m_plan.Middle(row, column);
    if (m_mesh.Nearest(middle, 0.6f)) m_nodes.push_back({row, column, middle});
    if (cell.sign == '=') m_nodes.push_back({row, column, Vec3(middle.x, BridgeHeight, middle.z)});
  }

  bool Sees(Vec3 from, Vec3 to) const { return make::Sees(m_plan, from, to); }

  float WayLength(Vec3 from, Vec3 to) const {
    const engine::NavPath path = m_mesh.Plan(from, to);
    if (path.partial || path.corners.empty()) return Never;
    float length = 0;
    for (std::size_t i = 1; i < path.corners.size(); i++) length += glm::distance(path.corners[i - 1], path.corners[i]);
    return length;
  }

  // Metres to walk from the side's nearest spawn.
  float WayOf(std::string_view side, Vec3 to) const {
    float way = Never;
    for (const Mark& spawn : m_plan.Marked(side)) way = std::min(way, WayLength(spawn.position, to));
    return way;
  }

  // The first moment at which somebody may see an enemy: in the map's north, middle and south, and from far away.
  void TellContact() const {
    std::vector<float> red, blue;  // seconds to each node
    for (const Node& node : m_nodes) {
      red.push_back(WayOf("R", node.place) / RunSpeed);
      blue.push_back(WayOf("B", node.place) / RunSpeed);
    }
    struct Contact {
      const char* where;
      float seconds = Never;
      const Node *red = nullptr, *blue = nullptr;
    } contacts[] = {{"in the north"}, {"in the middle"}, {"in the south"}, {"over a long line"}};
    for (std::size_t i = 0; i < m_nodes.size(); i++) {
      for (std::size_t k = 0; k < m_nodes.size(); k++) {
        const float seconds = std::max(red[i], blue[k]);
        const int lane = std::min(2, (m_nodes[i].row + m_nodes[k].row) * 3 / 2 / m_plan.Rows());
        const bool isFar = glm::distance(m_nodes[i].place, m_nodes[k].place) > FarSight;
        Contact& first = contacts[isFar ? 3 : lane];
        if (seconds < first.seconds && Sees(m_nodes[i].place, m_nodes[k].place))
          first = {first.where, seconds, &m_nodes[i], &m_nodes[k]};
      }
    }
    for (const auto& [where, seconds, red, blue] : contacts)
      if (red)
        std::printf("  first contact %s after %.1f s: %s sees %s\n", where, seconds, red->Name().c_str(),
                    blue->Name().c_str());
  }

  // The shortest time after which a player without a team is seen at the spawn.
  void TellAlone() const {
    std::pair<float, std::string> first{Never, ""};
    const std::vector<Mark> places = m_plan.Marked("F");
    for (const Mark& place : places)
      for (const Node& node : m_nodes)
        if (Sees(node.place, place.position))
          for (const Mark& other : places)
            if (&other != &place)
              first = std::min(first, {WayLength(other.position, node.place) / RunSpeed, place.place});
    if (!places.empty())
      std::printf("  seen where he began alone after %.1f s: %s\n", first.first, first.second.c_str());
  }

  // Tells how many views are too long, and the longest of these from each row of the map.
  void TellSight() const {
    int far = 0;
    std::map<int, std::pair<float, std::string>> longest;
    for (std::size_t i = 0; i < m_nodes.size(); i++) {
      for (std::size_t k = i + 1; k < m_nodes.size(); k++) {
        const float away = glm::distance(m_nodes[i].place, m_nodes[k].place);
        if (away <= FarSight || !Sees(m_nodes[i].place, m_nodes[k].place)) continue;
        far++;
        auto& known = longest[m_nodes[i].row];
        if (away > known.first) known = {away, m_nodes[i].Name() + " sees " + m_nodes[k].Name()};
      }
    }
    std::printf("  %d pairs of places see each other over more than %.0f m\n", far, FarSight);
    for (const auto& [row, view] : longest) std::printf("    %.0f m: %s\n", view.first, view.second.c_str());
  }

  void TellMarks() const {
    for (const char* sign : {"P", "S", "J", "j", "a", "h"})
      for (const Mark& mark : m_plan.Marked(sign))
        std::printf("  %s at %.0f, %.0f: %.0f m from red, %.0f m from blue\n", sign, mark.position.x, mark.position.z,
                    WayOf("R", mark.position), WayOf("B", mark.position));
  }

  // Tells where the wagon would run into something.
  void TellTrack() const {
    constexpr float HalfWidth = 0.8f, Step = 0.25f;
    const std::vector<Mark> track = m_plan.Marked(Track);
    for (std::size_t i = 1; i < track.size(); i++) {
      const Vec3 from = track[i - 1].position, way = track[i].position - from;
      const Vec3 aside = engine::Normalized(glm::cross(way, Vec3(0, 1, 0))) * HalfWidth;
      const auto isBlocked = [&](Vec3 at) { return TopAt(m_plan, at.x, at.z) >= at.y + 0.3f; };
      for (float share = 0; share <= 1; share += Step / glm::length(way)) {
        const Vec3 at = from + way * share;
        if (!isBlocked(at + aside) && !isBlocked(at - aside)) continue;
        std::printf("  the track is blocked at %.0f, %.0f\n", at.x, at.z);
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
        nearest = std::min(nearest, std::hypot(middle.x - node.place.x, middle.z - node.place.z) - CellSize / 2);
      }
    }
    return nearest;
  }

  void TellCover() const {
    constexpr float Far = 4;  // metres to the nearest cover: two covers may lie twice as far apart
    int open = 0;
    std::pair<float, const Node*> worst;
    for (const Node& node : m_nodes) {
      const float way = WayToCover(node);
      open += way > Far;
      worst = std::max(worst, {way, &node});
    }
    std::printf("  %d places are more than %.0f m from cover, at most %.1f m: %s\n", open, Far, worst.first,
                worst.second->Name().c_str());
  }

  // Tells the places that no bot's path comes near.
  void TellBots() const {
    constexpr float Near = 8;
    Product paths;
    MakeBotPaths(m_plan, m_hull, "", "BattleScene", paths);
    std::vector<Vec3> points;
    for (const auto& [name, text] : paths.standards) {
      const Json path = Json::parse(text);
      for (const Json& branch : path.at("branches"))
        for (const Json& point : branch.at("points")) points.push_back({point["x"], point["y"], point["z"]});
    }
    for (const Node& node : m_nodes)
      if (std::ranges::none_of(points, [&](Vec3 point) { return glm::distance(point, node.place) < Near; }))
        std::printf("  no path of a bot comes near %s\n", node.Name().c_str());
  }

  // Tells which places are cut off when somebody stands in the way.
  void TellDeadEnds() const {
    constexpr std::size_t Pocket = 5;  // so many cut-off places are no fault: a spawn's corner has them
    const std::vector<std::vector<std::size_t>> neighbours = Neighbours();
    for (std::size_t plug = 0; plug < m_nodes.size(); plug++) {
      std::vector<bool> seen(m_nodes.size());
      seen[plug] = true;
      std::vector<std::size_t> sizes;
      for (std::size_t i = 0; i < m_nodes.size(); i++) {
        if (seen[i]) continue;
        std::vector<std::size_t> part{i};
        seen[i] = true;
        for (std::size_t next = 0; next < part.size(); next++)
          for (const std::size_t k : neighbours[part[next]])
            if (!seen[k]) {
              seen[k] = true;
              part.push_back(k);
            }
        sizes.push_back(part.size());
      }
      std::ranges::sort(sizes, std::greater());
      if (sizes.size() > 1 && sizes[1] > Pocket)
        std::printf("  %zu places end behind %s\n", sizes[1], m_nodes[plug].Name().c_str());
    }
  }

  std::vector<std::vector<std::size_t>> Neighbours() const {
    std::vector<std::vector<std::size_t>> neighbours(m_nodes.size());
    for (std::size_t i = 0; i < m_nodes.size(); i++) {
      for (std::size_t k = 0; k < m_nodes.size(); k++) {
        const Node &a = m_nodes[i], &b = m_nodes[k];
        if (std::abs(a.row - b.row) + std::abs(a.column - b.column) != 1) continue;
        if (WayLength(a.place, b.place) < 1.5f * CellSize) neighbours[i].push_back(k);
      }
    }
    return neighbours;
  }

  const Plan& m_plan;
  const Hull m_hull;
  const engine::NavMesh m_mesh;
  std::vector<Node> m_nodes;
};

}  // namespace

void TellTactics(const Sources& sources) {
  for (const auto& [path, source] : sources) {
    if (!source.EndsWith(".plan")) continue;
    Product faults;  // not printed: the build does that
    const Json text = ReadJson(source, faults);
    if (!SceneOf(source, text).starts_with("BattleScene")) continue;
    const Plan plan(text, path, faults);
    std::printf("%s\n", path.c_str());
    if (faults.faults.empty()) Scout(plan).Tell();
  }
}

}  // namespace make
