#include "content/make/BotPaths.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "content/make/Outlook.h"
#include "engine/navigation/Navigation.h"

namespace make {

using engine::Vec3;

namespace {

class Walker {
 public:
  explicit Walker(const Hull& hull) : m_mesh(hull.points, hull.triangles) {}

  // The points of the way, without the first, at most `longestStep` metres apart. Empty: there is no way.
  std::vector<Vec3> Walk(Vec3 from, Vec3 to, float longestStep = 8) const {
    const engine::NavPath path = m_mesh.Plan(from, to);
    std::vector<Vec3> points;
    if (path.partial) return points;
    for (std::size_t i = 1; i < path.corners.size(); i++) {
      const Vec3 a = path.corners[i - 1], b = path.corners[i];
      const int steps = std::max(1, int(std::ceil(glm::distance(a, b) / longestStep)));
      for (int step = 1; step <= steps; step++) points.push_back(glm::mix(a, b, float(step) / float(steps)));
    }
    return points;
  }

  bool CanStand(Vec3 place) const { return m_mesh.Nearest(place, 0.3f).has_value(); }

 private:
  engine::NavMesh m_mesh;
};

// The ways of bots from one spawn: first to the lane before it, then through any of the three lanes to the other side,
// and back by another. Spawns that mirror each other get mirrored paths: no side may have the better ways.
class PathTree {
 public:
  PathTree(const Walker& walker, const Plan& plan, Vec3 spawn)
      : m_walker(walker), m_plan(plan), m_isTwin(plan.HasTwin() && spawn.x > 0),
        m_spawn(m_isTwin ? plan.Twin(spawn) : spawn),
        m_random(unsigned(plan.RowAt(m_spawn.z) * plan.Columns() + plan.ColumnAt(m_spawn.x))) {
    const float home = m_spawn.x < 0 ? -1 : 1;
    const int own = LaneOf(m_spawn.z);
    const int root = Add(-1, m_spawn, {IsAlone() ? FarthestUnseen() : Place(own, home * Outside)});
    for (int lane = 0; lane < Lanes; lane++) {
      const int there = Add(root, m_ends[std::size_t(root)],
                            {Place(lane, home * Outside), Place(lane, 0), Place(lane, -home * AtGate)});
      for (int other = 0; other < Lanes; other++)
        if (other != lane)
          Add(there, m_ends[std::size_t(there)],
              {Place(other, -home * Outside), Place(other, 0), Place(other, home * Outside)});
    }
  }

  Json ToJson() const { return {{"branches", m_branches}}; }

 private:
  static constexpr int Lanes = 3;
  // Before a base and at its gate, on the way from the map's middle (0) to its end (1).
  static constexpr float Outside = 0.5f, AtGate = 0.65f;

  Json ToObject(Vec3 place) const {
    const auto round = [](float value) { return std::round(double(value) * 100) / 100; };
    if (m_isTwin) place = m_plan.Twin(place);
    return {{"x", round(place.x)}, {"y", round(place.y)}, {"z", round(place.z)}};
  }

  int LaneOf(float z) const { return std::clamp(m_plan.RowAt(z) * Lanes / m_plan.Rows(), 0, Lanes - 1); }

  bool IsAlone() const {
    return std::ranges::any_of(m_plan.Marked("F"), [&](const Mark& mark) { return mark.position == m_spawn; });
  }

  // The end of the longest way that can't be seen from other spawns, where somebody may still stand. For battles
  // without teams.
  Vec3 FarthestUnseen() const {
    std::vector<Vec3> longest{m_spawn};
    for (int row = 0; row < m_plan.Rows(); row++) {
      for (int column = 0; column < m_plan.Columns(); column++) {
        const Vec3 place = m_plan.Middle(row, column);
        if (m_plan.At(row, column).IsWall() || !m_walker.CanStand(place)) continue;
        std::vector<Vec3> way = m_walker.Walk(m_spawn, place, /*longestStep=*/1);
        if (way.size() > longest.size() && !IsSeen(way)) longest = std::move(way);
      }
    }
    return longest.back();
  }
  bool IsSeen(const std::vector<Vec3>& way) const {
    return std::ranges::any_of(m_plan.Marked("F"), [&](const Mark& mark) {
      const auto isInSight = [&](Vec3 point) { return Sees(m_plan, mark.position, point); };
      return mark.position != m_spawn && std::ranges::any_of(way, isInSight);
    });
  }

  // A place in a lane, near the western end (-1), the eastern one (1) or between. It isn't always the same, so that
  // bots spread.
  Vec3 Place(int lane, float across) {
    constexpr int Around = 4;  // cells
    const int middle = int(std::lround(float(m_plan.Columns()) * (1 + across) / 2));
    std::vector<Vec3> places;
    for (int row = m_plan.Rows() * lane / Lanes; row < m_plan.Rows() * (lane + 1) / Lanes; row++) {
      for (int column = middle - Around; column < middle + Around; column++) {
        const Vec3 place = m_plan.Middle(row, column);
        if (!m_plan.At(row, column).IsWall() && m_walker.CanStand(place) && !m_walker.Walk(m_spawn, place).empty())
          places.push_back(place);
      }
    }
    return places.empty() ? m_spawn : places[m_random() % places.size()];
  }

  int Add(int parent, Vec3 from, const std::vector<Vec3>& stops) {
    const int id = int(m_branches.size());
    Json points = Json::array();
    if (parent < 0) points.push_back(ToObject(from));
    for (const Vec3 stop : stops) {
      for (const Vec3 point : m_walker.Walk(from, stop)) points.push_back(ToObject(point));
      from = stop;
    }
    m_branches.push_back({{"info", {{"id", id}, {"idParent", parent}, {"idBranches", Json::array()}}},
                          {"respawnPoint", ToObject(m_spawn + Vec3(0, PlayerRoot, 0))},
                          {"points", std::move(points)}});
    if (parent >= 0) m_branches[std::size_t(parent)]["info"]["idBranches"].push_back(id);
    m_ends.push_back(from);
    return id;
  }

  const Walker& m_walker;
  const Plan& m_plan;
  bool m_isTwin;
  Vec3 m_spawn;
  std::minstd_rand m_random;
  Json m_branches = Json::array();
  std::vector<Vec3> m_ends;
};

// The spawn from which one can walk to the most others. From a walled-in spawn the whole map would seem out of reach.
Vec3 Centre(const Walker& walker, const std::vector<Mark>& spawns) {
  const auto company = [&](const Mark& spawn) {
    return std::ranges::count_if(
        spawns, [&](const Mark& other) { return !walker.Walk(spawn.position, other.position).empty(); });
  };
  return std::ranges::max_element(spawns, {}, company)->position;
}

}  // namespace

void MakeBotPaths(const Plan& plan, const Hull& hull, const std::string& where, const std::string& scene,
                  Product& product) {
  const std::vector<Mark> spawns = plan.Marked(Spawns);
  if (spawns.empty()) return product.Fault(where, "there is no spawn point");
  const Walker walker(hull);
  const Vec3 centre = Centre(walker, spawns);
  const std::size_t before = product.faults.size();
  for (const auto& [sign, marks] : plan.marks)
    for (const Mark& mark : marks)
      if (mark.position != centre && walker.Walk(centre, mark.position).empty())
        product.Fault(where, mark.place + ": nobody can walk to this mark");
  if (product.faults.size() > before || !scene.starts_with("BattleScene")) return;

  for (std::size_t i = 0; i < spawns.size(); i++)
    product.Standard("BotPath/" + scene + "/path_" + std::to_string(i) + ".json",
                     WriteJson(PathTree(walker, plan, spawns[i].position).ToJson()));
}

}  // namespace make
