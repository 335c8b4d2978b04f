#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/render/Pipeline.h"
#include "game/rendering/CinderPipelineAsset.h"

namespace game {

// The lights of the camera being drawn, as shaders read them. Lamps stand in a list; a grid over the ground names for
// each tile the first four that reach it.
class CinderPipelineLighting {
 public:
  CinderPipelineLighting() = default;
  ~CinderPipelineLighting();
  CinderPipelineLighting(const CinderPipelineLighting&) = delete;

  void InitDynamicLighting(const CinderPipelineLightingVolume&);  // call it once a frame

  // Call these for each camera.
  void SetupLighting(const Culled&, bool dynamicLighting);
  void SetupDynamicLighting(const CinderPipelineLightingVolume&);
  void SetupShadows(RenderContext&, const Culled&, int mapSize);

  std::span<const VisibleLight> DirectionalLights() const { return m_directional; }  // the main one last
  // The main light; if this camera sees none, the one that an earlier camera saw.
  const std::optional<VisibleLight>& GetDominantLight() const { return m_dominant; }

  // Which lamps reach a tile: up to four, 255 for none.
  std::span<const std::uint8_t, 4> Tile(int x, int y) const;

 private:
  void MarkTiles(const VisibleLight& lamp, std::uint8_t index, const CinderPipelineLightingVolume&);

  std::vector<VisibleLight> m_directional, m_lamps;
  std::optional<VisibleLight> m_dominant;
  int m_columns = 0, m_rows = 0;
  std::vector<std::uint8_t> m_tiles;
  Ref<Texture> m_lightIndexTexture, m_lightTilesTexture;
};

}  // namespace game
