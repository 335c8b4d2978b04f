#pragma once
#include <array>
#include <string_view>
#include <vector>

#include "engine/render/drawing/RenderWorld.h"

namespace engine {

// One thing to draw: a shape, its light, and the material in whose shader the pass is looked up.
struct DrawItem {
  const Material* material = nullptr;
  const ShaderValues* block = nullptr;
  const std::array<Vec4, 3>* ambient = nullptr;
  const Mesh* mesh = nullptr;  // if mesh, canvas and corners are null, the item fills the whole picture
  const UiDrawing* canvas = nullptr;
  const MeshMemory* corners = nullptr;
  int first = 0, count = 0;  // which part of `corners`
  bool needsDepth = false;   // what stands in front hides it, even if its pass ignores depth
  Mat4 toWorld{1};
  int queue = 0;
  float order = 0;
};

// What a camera draws with some passes, in the order of drawing.
class DrawList {
 public:
  // Canvases in the world are drawn along with this pass.
  static constexpr std::string_view CanvasPass = "SRPDefaultUnlit";

  DrawList(const Camera&, const DrawSettings&);
  // The items of these renderers, of meshes that are drawn in this frame only, and of the canvases.
  std::vector<DrawItem> Of(const std::vector<Renderer*>&);

 private:
  bool Wants(const Material&) const;
  void Add(Renderer&);
  void Add(const RenderWorld::Once&);
  void AddCanvases();

  const Camera& m_camera;
  const DrawSettings& m_settings;
  const Vec3 m_eye;
  const LayerMask m_layers;
  std::vector<DrawItem> m_items;
};

}  // namespace engine
