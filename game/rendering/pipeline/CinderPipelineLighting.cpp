/*
 * Splits the lights a camera sees into directional ones and lamps, and hands them to the shaders
 * through textures and global values. InitDynamicLighting sets the grid's size and must run first,
 * since SetupDynamicLighting does nothing without its texture. SetupLighting must come before that
 * too, because a lamp's place in m_lamps is the index written into the tiles. SetupShadows reads
 * the culled lights directly and depends on neither list.
 */
#include "game/rendering/pipeline/CinderPipelineLighting.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "game/rendering/pipeline/CinderPipelineCommon.h"

namespace game {

namespace {

constexpr std::size_t MostLamps = 255;  // the grid's 255 means that there is no lamp
constexpr std::uint8_t NoLamp = 255;
constexpr int MostTilesAcross = 1024;

// Counts whole cells only: a size of 10 with cells of 4 gives 2 tiles. The limit is applied while
// the count is still a float, because a cell size of 0 makes it infinite, which can't be converted
// to int. A count that is negative or not a number fails the comparison and gives 1.
int TilesAcross(float size, float cellSize) {
  const float count = std::floor(size / cellSize);
  return count >= 1 ? int(std::min(count, float(MostTilesAcross))) : 1;
}

void DestroyIfThere(Ref<Texture>& texture) {
  if (texture) texture->Destroy();
}

// Uses the tile counts, not volume.size, so what rounding cut off is missing equally on both
// sides.
Vec2 CornerOf(const CinderPipelineLightingVolume& volume, int columns, int rows) {
  return volume.center - Vec2(columns, rows) * volume.cellSize * 0.5f;
}

}  // namespace

CinderPipelineLighting::~CinderPipelineLighting() {
  DestroyIfThere(m_lightIndexTexture);
  DestroyIfThere(m_lightTilesTexture);
}

void CinderPipelineLighting::InitDynamicLighting(const CinderPipelineLightingVolume& volume) {
  if (!m_lightIndexTexture) {
    m_lightIndexTexture = Texture::Create({.width = 256, .height = 2, .format = Format::RGBA16F, .smooth = false});
  }
  const int columns = TilesAcross(volume.size.x, volume.cellSize), rows = TilesAcross(volume.size.y, volume.cellSize);
  // A volume that only moves keeps its textures. Otherwise m_columns, m_rows and m_tiles have to
  // change together with the texture, as Tile and MarkTiles compute their offsets from them.
  if (m_lightTilesTexture && columns == m_columns && rows == m_rows) return;
  DestroyIfThere(m_lightTilesTexture);
  m_lightTilesTexture = Texture::Create({.width = columns, .height = rows, .smooth = false});
  m_columns = columns;
  m_rows = rows;
  m_tiles.assign(std::size_t(columns) * rows * 4, NoLamp);
}

void CinderPipelineLighting::SetupLighting(const Culled& culled, bool dynamicLighting) {
  m_directional.clear();
  m_lamps.clear();
  for (const VisibleLight& light : culled.lights) {
    if (!light.light || light.baked) continue;
    if (light.type == Light::Type::Directional) {
      m_directional.push_back(light);
    } else if (dynamicLighting && light.range > 0 && m_lamps.size() < MostLamps) {
      m_lamps.push_back(light);
    }
  }
  if (!m_directional.empty()) m_dominant = m_directional.back();
}

std::span<const std::uint8_t, 4> CinderPipelineLighting::Tile(int x, int y) const {
  return std::span<const std::uint8_t, 4>(&m_tiles[4 * (std::size_t(y) * m_columns + x)], 4);
}

void CinderPipelineLighting::MarkTiles(const VisibleLight& lamp, std::uint8_t index,
                                       const CinderPipelineLightingVolume& volume) {
  const Vec2 corner = CornerOf(volume, m_columns, m_rows), at(lamp.toWorld[3].x, lamp.toWorld[3].z);
  for (int y = 0; y < m_rows; ++y) {
    for (int x = 0; x < m_columns; ++x) {
      // Clamping the lamp's position to the tile gives the tile's nearest point, so a lamp above
      // the tile has distance 0. Only x and z count. A lamp at x = 1 with range 1 doesn't reach a
      // tile that begins at x = 2, since 1 >= 1.
      const Vec2 low = corner + Vec2(x, y) * volume.cellSize, away = glm::clamp(at, low, low + volume.cellSize) - at;
      if (glm::dot(away, away) >= lamp.range * lamp.range) continue;
      std::uint8_t* tile = &m_tiles[4 * (std::size_t(y) * m_columns + x)];
      // If all four places are taken, the lamp is left out of this tile, so earlier lamps win.
      std::uint8_t* free = std::find(tile, tile + 4, NoLamp);
      if (free != tile + 4) *free = index;
    }
  }
}

void CinderPipelineLighting::SetupDynamicLighting(const CinderPipelineLightingVolume& volume) {
  if (!m_lightTilesTexture) return;
  // Matches the texture of 256 by 2: lamp 3 fills entries 3 and 259.
  std::vector<Color> list(512, Color{0, 0, 0, 0});  // each lamp's place and 1 / range; from 256 on, each lamp's colour
  std::ranges::fill(m_tiles, NoLamp);
  for (std::size_t i = 0; i < m_lamps.size(); ++i) {
    const Vec3 at(m_lamps[i].toWorld[3]);
    list[i] = {at.x, at.y, at.z, 1 / m_lamps[i].range};
    list[256 + i] = m_lamps[i].color;
    MarkTiles(m_lamps[i], std::uint8_t(i), volume);
  }
  m_lightIndexTexture->Write(list);
  m_lightTilesTexture->Write(m_tiles);

  static const ShaderName scaleAndOffset = "_LightTilesTextureSO", index = "_LightIndexTexture",
                          tiles = "_LightTilesTexture";
  // Maps the ground to 0..1 over the grid. With a size of 64 and a centre at 10, x = -22 gives 0,
  // 10 gives 0.5 and 42 gives 1.
  const Vec2 size = Vec2(m_columns, m_rows) * volume.cellSize, offset = Vec2(0.5f) - volume.center / size;
  Shaders::Globals().Set(scaleAndOffset, Vec4(1 / size.x, 1 / size.y, offset.x, offset.y));
  Shaders::Globals().Set(index, m_lightIndexTexture);
  Shaders::Globals().Set(tiles, m_lightTilesTexture);
}

// First removes the previous camera's shadow map: without a map everything counts as lit.
void CinderPipelineLighting::SetupShadows(RenderContext& context, const Culled& culled, int mapSize) {
  using CinderPipelineCommon::RT;
  Shaders::Globals().Remove(RT::ShadowBuffer);
  int sun = -1;
  for (int i = 0; i < int(culled.lights.size()); ++i) {
    const VisibleLight& light = culled.lights[i];
    // The last match wins. The index is one into culled.lights, as the calls below expect.
    if (light.type == Light::Type::Directional && light.light && light.shadows) sun = i;
  }
  if (sun < 0 || !culled.ShadowCasters(sun)) return;

  const ViewMatrices view = culled.ShadowView(sun, mapSize);
  const Mat4 toTexture = glm::scale(glm::translate(Mat4(1), Vec3(0.5f)), Vec3(0.5f));
  const float size = float(mapSize);
  CommandBuffer commands("Render Shadows");
  commands.Borrow(RT::ShadowBuffer, {.width = mapSize, .height = mapSize, .format = Format::Shadow, .depthBits = 16});
  commands.SetTarget(RT::ShadowBuffer);
  commands.ClearTarget(true, false);
  commands.SetView(view.view, view.projection);
  commands.SetGlobal("_ShadowMatrix", toTexture * view.projection * view.view);
  commands.SetGlobal("_ShadowBuffer_TexelSize", Vec4(1 / size, 1 / size, size, size));
  context.Execute(commands);
  context.DrawShadows(culled, sun);
  commands.Clear();
  // Published only once the map is drawn; the early return above leaves the name removed.
  commands.SetGlobal(RT::ShadowBuffer, RT::ShadowBuffer);
  context.Execute(commands);
}

}  // namespace game
