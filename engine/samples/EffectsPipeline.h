#pragma once
#include "engine/render/Pipeline.h"

namespace engine::samples {

struct Effects {
  int samples = 4;
  float vignetting = 0.04f;
  bool shadows = true, lamps = true, bloom = true, postProcessing = true;
};

// Everything that the shaders can do, in one camera: ten-bit frame, shadow map, lamps in tiles, outlines, bloom.
// `Lap`, when set, is told the name of each step that ended.
struct EffectsPipeline : RenderPipelineAsset {
  Effects effects;
  std::function<void(const char*)> Lap;
  std::unique_ptr<RenderPipeline> CreatePipeline() override;
};

}  // namespace engine::samples
