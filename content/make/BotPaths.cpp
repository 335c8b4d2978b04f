#include "content/make/BotPaths.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/navigation/Navigation.h"

namespace make {

using engine::Vec3;

namespace {

constexpr std::size_t PlaceCount = 8;
constexpr float LongestStep = 8, Near = 3;  // metres

class Walker {
 public:
  explicit Walker(const Hull& hull) : m_mesh(hull.points, hull.triangles) {}

  // Points at most 8 m apart, without the first. Empty: there is no way.
  std::vector<Vec3> Walk(Vec3 from, Vec3 to) const {
    const engine::NavPath path = m_mesh.Plan(from, to);
    std::vector<Vec3> points;
    if (path.partial) return points;
    for (std::size_t i = 1; i < path.corners.size(); i++) {
      const Vec3 a = path.corners[i - 1], b = path.corners[i];
      const int steps = std::max(1, int(std::ceil(glm::distance(a, b) / LongestStep)));
      for (int step = 1; step <= steps; step++) points.push_back(glm::mix(a, b, float(step) / float(steps)));
    }
    return points;
  }

  // Spread over all that can be reached from a point: each one as far as possible from those before it.
  std::vector<Vec3> SpreadPlaces(Vec3 from) const {
    std::vector<Vec3> open;
    for (const Vec3 vertex : m_mesh.Vertices())
      if (!Walk(from, vertex).empty()) open.push_back(vertex);
    std::vector<Vec3> places{from};
    while (places.size() < PlaceCount && !open.empty()) {
      const auto loneliness = [&](Vec3 candidate) {
        float nearest = 1e9f;
        for (const Vec3 place : places) nearest = std::min(nearest, glm::distance(place, candidate));
        return nearest;
      };
      places.push_back(*std::ranges::max_element(open, {}, loneliness));
    }
    return places;
  }

 private:
  engine::NavMesh m_mesh;
};

Json ToObject(Vec3 v) {
  const auto round = [](float value) { return std::round(double(value) * 100) / 100; };
  return {{"x", round(v.x)}, {"y", round(v.y)}, {"z", round(v.z)}};
}

// From a spawn to the nearest place, then twice two ways further on.
class PathTree {
 public:
  PathTree(const Walker& walker, const std::vector<Vec3>& places, Vec3 spawn, unsigned seed)
      : m_walker(walker), m_places(places), m_spawn(spawn), m_random(seed) {
    const auto distance = [&](Vec3 place) { return glm::distance(place, spawn); };
    const auto far = [&](Vec3 place) { return distance(place) > Near; };
    Vec3 first = places.back();
    for (const Vec3 place : places)
      if (far(place) && distance(place) < distance(first)) first = place;
    Add(-1, spawn, first);
    for (int branch = 0; branch < 3; branch++) Fork(branch);
  }

  Json ToJson() const { return {{"branches", m_branches}}; }

 private:
  void Add(int parent, Vec3 from, Vec3 to) {
    const int id = int(m_branches.size());
    Json points = Json::array();
    if (parent < 0) points.push_back(ToObject(from));
    for (const Vec3 point : m_walker.Walk(from, to)) points.push_back(ToObject(point));
    const Vec3 root = m_spawn + Vec3(0, PlayerRoot, 0);
    m_branches.push_back({{"info", {{"id", id}, {"idParent", parent}, {"idBranches", Json::array()}}},
                          {"respawnPoint", {{"x", root.x}, {"y", root.y}, {"z", root.z}}},
                          {"points", std::move(points)}});
    if (parent >= 0) m_branches[std::size_t(parent)]["info"]["idBranches"].push_back(id);
    m_ends.push_back(to);
  }

  // To two neighbours in distance; which ones is left to chance, so that bots spread.
  void Fork(int branch) {
    const Vec3 from = m_ends[std::size_t(branch)];
    std::vector<Vec3> others;
    for (const Vec3 place : m_places)
      if (glm::distance(place, from) > Near) others.push_back(place);
    std::ranges::sort(others, {}, [&](Vec3 place) { return glm::distance(place, from); });
    if (others.size() < 2) return;
    const std::size_t first = m_random() % std::min<std::size_t>(3, others.size() - 1);
    Add(branch, from, others[first]);
    Add(branch, from, others[first + 1]);
  }

  const Walker& m_walker;
  const std::vector<Vec3>& m_places;
  Vec3 m_spawn;
  std::minstd_rand m_random;
  Json m_branches = Json::array();
  std::vector<Vec3> m_ends;
};

std::vector<Mark> MarksOf(const Plan& plan, std::string_view signs) {
  std::vector<Mark> marks;
  for (const char sign : signs)
    if (const auto found = plan.marks.find(sign); found != plan.marks.end())
      marks.insert(marks.end(), found->second.begin(), found->second.end());
  return marks;
}

// The spawn with the most company: somebody who is walled in must not speak for the map.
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
  const std::vector<Mark> spawns = MarksOf(plan, "BR");
  if (spawns.empty()) return product.Fault(where, "there is no spawn point");
  const Walker walker(hull);
  const Vec3 centre = Centre(walker, spawns);
  const std::size_t before = product.faults.size();
  for (const Mark& mark : MarksOf(plan, "BRPSJjabcdefgh"))
    if (mark.position != centre && walker.Walk(centre, mark.position).empty())
      product.Fault(where, mark.place + ": nobody can walk to this mark");
  if (product.faults.size() > before || !scene.starts_with("BattleScene")) return;

  const std::vector<Vec3> places = walker.SpreadPlaces(centre);
  for (std::size_t i = 0; i < spawns.size(); i++)
    product.Resource("BotPath/" + scene + "/path_" + std::to_string(i) + ".json",
                     WriteJson(PathTree(walker, places, spawns[i].position, unsigned(i) + 1).ToJson()));
}

}  // namespace make
