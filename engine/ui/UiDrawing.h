#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/ui/Graphic.h"

namespace engine {

// The border to the renderer, which draws the batches in order: blending on, no depth test, no clipping
struct UiBatch {
  Ref<Material> material;
  Ref<Texture> texture;
  std::uint32_t first = 0, count = 0;
};
struct UiDrawing {
  UiMesh vertices;
  std::vector<UiBatch> batches;
};
const UiDrawing& OverlayDrawing();  // after the Layout phase; pixels, origin bottom left
struct WorldCanvas {
  const UiDrawing* drawing;
  Mat4 toWorld;
  int layer;
};
std::span<const WorldCanvas>
WorldCanvases();  // drawn by every camera that sees their layer, with the transparent things

}  // namespace engine
