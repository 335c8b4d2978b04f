#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/ui/Graphic.h"

namespace engine {

// What the renderer gets of the UI. It draws the batches in order: blending on, no depth test, no clipping.
struct UiBatch {
  Ref<Material> material;
  Ref<Texture> texture;
  std::uint32_t first = 0, count = 0;
  bool isPlain = true;  // pictures as they are: no letters, nothing grey, no material of its own
};

struct UiDrawing {
  UiMesh vertices;
  std::vector<UiBatch> batches;
  bool hidesScene = false;  // it fills the screen
};

// After the Layout phase; pixels, origin bottom left.
const UiDrawing& OverlayDrawing();

// Drawn by every camera that sees its layer, with the transparent things.
struct WorldCanvas {
  const UiDrawing* drawing;
  Mat4 toWorld;
  int layer;
};
std::span<const WorldCanvas> WorldCanvases();

}  // namespace engine
