#pragma once
#include "engine/core/Scene.h"
#include "engine/render/Texture.h"
#include "game/rendering/pipeline/CinderPipelineQuality.h"

namespace engine {
class RenderContext;
}

namespace game {

struct CinderPostProcessSettings;
class CinderPipelineAsset;

// What a camera's picture goes through before it is put on the screen, and how its eye has adapted.
class CinderPostProcess {
 public:
  Ref<CinderPostProcessSettings> ppSettings;  // none: default values

  // Publishes how bright the world is drawn: by the light of the place where the camera stands.
  void Exposure(const SceneObject& camera, bool autoExposure);

  // Leaves "_Bloom". `brightPass`: the picture of what glows isn't there yet.
  static void BloomChain(RenderContext&, Resolution lowRes, const CinderPipelineAsset&, bool brightPass,
                         engine::Format frameBufferFormat);
  // Leaves "_DOFFinal", made from "_LowResFrameBuffer", and gives a copy to whoever waits for one.
  static void DOFChain(RenderContext&, Resolution lowRes, CinderPipelineAsset&);

 private:
  float m_avgLum = 0.5f;
};

}  // namespace game
