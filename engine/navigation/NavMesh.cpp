#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

#include <numeric>

#include "engine/core/Engine.h"
#include "engine/navigation/NavMeshBuilder.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/space/Space.h"

namespace engine {
namespace {

constexpr int MostPolygons = 2048;  // in a route
constexpr int MostCorners = 256;
constexpr int SearchNodes = 8192;
constexpr Vec3 Around{2, 4, 2};  // how far from the mesh a route's ends may be

// The mesh is kept after scenes have changed if the ground is the same: most battles take place where the last one was.
struct CurrentMesh {
  CurrentMesh() {
    Scenes::Loaded() += {this, [this](const Scene&, LoadMode) { isOld = true; }};
    Scenes::Unloaded() += {this, [this](const Scene&) { isOld = true; }};
  }
  std::unique_ptr<NavMesh> mesh;
  std::vector<Vec3> ground;
  bool isOld = true;
};
Global<CurrentMesh> current;

// The corners of the ground's triangles, three for each.
std::vector<Vec3> GroundOfScenes() {
  const Ref<PhysicsSettings> settings = PhysicsSettings::Current();
  const LayerMask walkable = settings ? settings->walkable : Physics::AllLayers;
  std::vector<Vec3> points;
  for (const Space::Place& place : Space::Now().Places()) {
    const bool isGround =
        place.collider && !place.collider->trigger && !place.mover && walkable.Has(place.collider->Object().layer);
    if (!isGround) continue;
    place.shape.TrianglesNear(place.shape.WorldBounds(), [&](const Triangle& triangle) {
      points.insert(points.end(), {triangle.a, triangle.b, triangle.c});
      return true;
    });
  }
  return points;
}

std::unique_ptr<NavMesh> MeshOf(const std::vector<Vec3>& ground) {
  const Ref<PhysicsSettings> settings = PhysicsSettings::Current();
  std::vector<int> triangles(ground.size());
  std::iota(triangles.begin(), triangles.end(), 0);
  return std::make_unique<NavMesh>(ground, triangles, settings ? settings->agent : NavSettings{});
}

}  // namespace

struct NavMesh::Detour {
  dtNavMesh mesh;
  mutable dtNavMeshQuery query;  // every search writes to it
  dtQueryFilter filter;
  bool isEmpty = true;

  struct Spot {
    dtPolyRef polygon = 0;
    Vec3 point{0};
  };
  Spot Find(Vec3 point, Vec3 around) const {
    Spot spot;
    if (!isEmpty && IsFinite(point)) query.findNearestPoly(&point.x, &around.x, &filter, &spot.polygon, &spot.point.x);
    return spot;
  }

  std::vector<dtPolyRef> Route(const Spot& start, const Spot& end) const {
    std::vector<dtPolyRef> polygons(MostPolygons);
    int count = 0;
    query.findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &filter, polygons.data(), &count,
                   MostPolygons);
    polygons.resize(count);
    return polygons;
  }

  Spot NearestReachable(const Spot& start, Vec3 goal) const {
    constexpr float everywhere = 1e6f;
    std::vector<dtPolyRef> reachable(SearchNodes);
    int count = 0;
    query.findPolysAroundCircle(start.polygon, &start.point.x, everywhere, &filter, reachable.data(), nullptr, nullptr,
                                &count, SearchNodes);
    Spot nearest = start;
    for (dtPolyRef polygon : std::span(reachable).first(count)) {
      Vec3 point{0};
      query.closestPointOnPoly(polygon, &goal.x, &point.x, nullptr);
      if (glm::distance(point, goal) < glm::distance(nearest.point, goal)) nearest = {polygon, point};
    }
    return nearest;
  }
};

NavMesh::NavMesh(std::span<const Vec3> points, std::span<const int> triangles, const NavSettings& settings)
    : m_detour(std::make_unique<Detour>()) {
  const NavMeshData data = BuildNavMesh(points, triangles, settings);
  if (!data.bytes) return;
  if (dtStatusFailed(m_detour->mesh.init(data.bytes, data.size, DT_TILE_FREE_DATA))) {
    dtFree(data.bytes);
    return;
  }
  m_detour->isEmpty = dtStatusFailed(m_detour->query.init(&m_detour->mesh, SearchNodes));
}

NavMesh::~NavMesh() = default;

const NavMesh& NavMesh::Current() {
  if (std::exchange(current->isOld, false)) {
    std::vector<Vec3> ground = GroundOfScenes();
    if (!current->mesh || ground != current->ground) current->mesh = MeshOf(ground);
    current->ground = std::move(ground);
  }
  return *current->mesh;
}

std::optional<Vec3> NavMesh::Nearest(Vec3 point, float within) const {
  const Detour::Spot spot = m_detour->Find(point, Vec3(within));
  if (!spot.polygon || glm::distance(spot.point, point) > within) return std::nullopt;
  return spot.point;
}

NavPath NavMesh::Plan(Vec3 from, Vec3 to) const {
  NavPath path;
  const Detour::Spot start = m_detour->Find(from, Around);
  Detour::Spot end = m_detour->Find(to, Around);
  if (!start.polygon || !end.polygon) return path;

  std::vector<dtPolyRef> polygons = m_detour->Route(start, end);
  path.partial = polygons.empty() || polygons.back() != end.polygon;
  if (path.partial) {
    end = m_detour->NearestReachable(start, end.point);
    polygons = m_detour->Route(start, end);
  }
  path.corners.resize(MostCorners);
  int count = 0;
  m_detour->query.findStraightPath(&start.point.x, &end.point.x, polygons.data(), int(polygons.size()),
                                   &path.corners[0].x, nullptr, nullptr, &count, MostCorners);
  path.corners.resize(count);
  return path;
}

std::optional<Vec3> NavMesh::Walk(Vec3 from, Vec3 to) const {
  const Detour::Spot start = m_detour->Find(from, Around);
  if (!start.polygon || !IsFinite(to)) return std::nullopt;
  constexpr int most = 32;
  dtPolyRef visited[most];
  int count = 0;
  Vec3 end = start.point;
  m_detour->query.moveAlongSurface(start.polygon, &start.point.x, &to.x, &m_detour->filter, &end.x, visited, &count,
                                   most);
  if (count > 0) m_detour->query.getPolyHeight(visited[count - 1], &end.x, &end.y);
  return end;
}

std::vector<Vec3> NavMesh::Vertices() const {
  std::vector<Vec3> all;
  if (m_detour->isEmpty) return all;
  const dtNavMesh& mesh = m_detour->mesh;
  const dtMeshTile& tile = *mesh.getTile(0);
  for (int i = 0; i < tile.header->vertCount; ++i) {
    const float* vertex = &tile.verts[i * 3];
    all.emplace_back(vertex[0], vertex[1], vertex[2]);
  }
  return all;
}

}  // namespace engine
