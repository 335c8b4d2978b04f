#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

class Material;
class Texture;

// `edge` above 0: the texture is a glyph's distance field, whose outline lies at this value.
struct UiVertex {
  Vec2 position, uv;
  std::uint32_t rgba = ~0u;
  std::uint8_t grey = 0, edge = 0;
};
using UiMesh = std::vector<UiVertex>;  // triangles, three vertices each

struct UiBatch {
  Ref<Material> material;
  Ref<Texture> texture;
  std::uint32_t first = 0, count = 0;
  bool isPlain = true;  // has no letters, no greyed out pictures and no material of its own
};

// The batches are drawn in order, with blending. Masks have cut the vertices already.
struct UiDrawing {
  UiMesh vertices;
  std::vector<UiBatch> batches;
  bool hidesScene = false;  // an opaque picture fills the screen
};

// A canvas in the scene. Every camera that sees its layer draws it, together with the transparent things.
struct WorldCanvas {
  UiDrawing drawing;
  Mat4 toWorld;
  int layer;
};

// All of the UI that a frame shows. The UI writes it in the Layout phase, and the Draw phase draws it.
struct UiDrawings {
  UiDrawing overlay;  // pixels, origin bottom left
  std::vector<WorldCanvas> worlds;

  static UiDrawings& Current();
};

}  // namespace engine
