#include "engine/navigation/NavMeshBuilder.h"

#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include "engine/core/Log.h"
#include "engine/physics/space/Surface.h"

namespace engine {
namespace {

template <class T, void (*Free)(T*)> struct Freer {
  void operator()(T* object) const { Free(object); }
};
template <class T, void (*Free)(T*)> using Owned = std::unique_ptr<T, Freer<T, Free>>;
using Heights = Owned<rcHeightfield, rcFreeHeightField>;
using Ground = Owned<rcCompactHeightfield, rcFreeCompactHeightfield>;
using Outlines = Owned<rcContourSet, rcFreeContourSet>;
using Polygons = Owned<rcPolyMesh, rcFreePolyMesh>;
using Details = Owned<rcPolyMeshDetail, rcFreePolyMeshDetail>;

// The sizes of NavSettings, counted in cells.
struct Cells {
  explicit Cells(const NavSettings& is)
      : size(is.cell), tall(is.cell / 4), height(int(std::ceil(is.height / tall))),
        climb(int(std::floor(is.step / tall))), radius(int(std::ceil(is.radius / size))) {}
  float size, tall;
  int height, climb, radius;
};

Heights Rasterized(rcContext& context, std::span<const Vec3> points, const std::vector<int>& triangles,
                   const Cells& cells, float slope) {
  Bounds all = NoBounds;
  for (int corner : triangles) all = Joined(all, {points[corner], points[corner]});
  all.max.y += cells.height * cells.tall;
  int width = 0, depth = 0;
  rcCalcGridSize(&all.min.x, &all.max.x, cells.size, &width, &depth);
  Heights heights(rcAllocHeightfield());
  if (!rcCreateHeightfield(&context, *heights, width, depth, &all.min.x, &all.max.x, cells.size, cells.tall)) return {};
  const int count = int(triangles.size() / 3);
  std::vector<unsigned char> areas(count, RC_NULL_AREA);
  rcMarkWalkableTriangles(&context, slope, &points[0].x, int(points.size()), triangles.data(), count, areas.data());
  rcRasterizeTriangles(&context, &points[0].x, int(points.size()), triangles.data(), areas.data(), count, *heights,
                       cells.climb);
  rcFilterLowHangingWalkableObstacles(&context, cells.climb, *heights);
  rcFilterLedgeSpans(&context, cells.height, cells.climb, *heights);
  rcFilterWalkableLowHeightSpans(&context, cells.height, *heights);
  return heights;
}

Ground WalkableGround(rcContext& context, rcHeightfield& heights, const Cells& cells) {
  constexpr int leastRegion = 8, mergedRegion = 20;
  Ground ground(rcAllocCompactHeightfield());
  const bool isDone = rcBuildCompactHeightfield(&context, cells.height, cells.climb, heights, *ground) &&
                      rcErodeWalkableArea(&context, cells.radius, *ground) && rcBuildDistanceField(&context, *ground) &&
                      rcBuildRegions(&context, *ground, 0, leastRegion, mergedRegion);
  return isDone ? std::move(ground) : nullptr;
}

// Lowers the mesh onto the ground. On average it floats 1.5 cells above: Recast rounds heights up to whole cells, and
// adds one.
void PutOnGround(rcPolyMesh& polygons, rcPolyMeshDetail& details) {
  const float above = 1.5f * polygons.ch;
  polygons.bmin[1] -= above;
  polygons.bmax[1] -= above;
  for (int i = 0; i < details.nverts; ++i) details.verts[i * 3 + 1] -= above;
}

NavMeshData ForDetour(const rcPolyMesh& polygons, const rcPolyMeshDetail& details, const NavSettings& settings) {
  dtNavMeshCreateParams is{};
  is.verts = polygons.verts;
  is.vertCount = polygons.nverts;
  is.polys = polygons.polys;
  is.polyAreas = polygons.areas;
  is.polyFlags = polygons.flags;
  is.polyCount = polygons.npolys;
  is.nvp = polygons.nvp;
  is.detailMeshes = details.meshes;
  is.detailVerts = details.verts;
  is.detailVertsCount = details.nverts;
  is.detailTris = details.tris;
  is.detailTriCount = details.ntris;
  is.walkableHeight = settings.height;
  is.walkableRadius = settings.radius;
  is.walkableClimb = settings.step;
  rcVcopy(is.bmin, polygons.bmin);
  rcVcopy(is.bmax, polygons.bmax);
  is.cs = polygons.cs;
  is.ch = polygons.ch;
  is.buildBvTree = true;
  NavMeshData data;
  if (!dtCreateNavMeshData(&is, &data.bytes, &data.size)) return {};
  return data;
}

}  // namespace

NavMeshData BuildNavMesh(std::span<const Vec3> points, std::span<const int> triangles, const NavSettings& settings) {
  const std::vector<int> sound = SoundTriangles(points, triangles);
  if (sound.size() != triangles.size()) Log::Error("Navigation: triangles with wrong corners left out");
  if (sound.empty()) return {};
  rcContext context(false);
  const Cells cells(settings);
  const Heights heights = Rasterized(context, points, sound, cells, settings.slope);
  const Ground ground = heights ? WalkableGround(context, *heights, cells) : nullptr;
  if (!ground) return {};

  constexpr float outlineError = 0.7f;  // in cells
  constexpr int longestEdge = 60, cornersEach = 6, detailEvery = 6;
  const Outlines outlines(rcAllocContourSet());
  const Polygons polygons(rcAllocPolyMesh());
  const Details details(rcAllocPolyMeshDetail());
  const bool isDone =
      rcBuildContours(&context, *ground, outlineError, longestEdge, *outlines) &&
      rcBuildPolyMesh(&context, *outlines, cornersEach, *polygons) &&
      rcBuildPolyMeshDetail(&context, *polygons, *ground, detailEvery * cells.size, cells.tall, *details);
  if (!isDone || polygons->npolys == 0) return {};
  std::fill_n(polygons->flags, polygons->npolys, 1);
  PutOnGround(*polygons, *details);
  return ForDetour(*polygons, *details, settings);
}

}  // namespace engine
