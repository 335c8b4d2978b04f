#pragma once
#include "engine/render/Pipeline.h"

namespace engine {

// Draws where a project names no pipeline: a sun with its shadow, outlines, no effects.
class PlainPipeline : public RenderPipeline {
 public:
  void Render(RenderContext&, std::vector<Ref<Camera>>& cameras) override;
  // Into "_ShadowBuffer", where shaders look for it.
  static void DrawShadows(RenderContext&, const Culled&, int light);

 private:
  void DrawCamera(RenderContext&, const Camera&);
};

}  // namespace engine
