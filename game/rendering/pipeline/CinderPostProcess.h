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

// The effects that a camera's picture gets before it is put on the screen, and the light that the camera is used to.
class CinderPostProcess {
 public:
  Ref<CinderPostProcessSettings> ppSettings;  // null: default values

  // Tells shaders how bright to draw the world, by the light of the place where the camera stands.
  void Exposure(const SceneObject& camera, bool autoExposure);

  // Makes "_Bloom" for the shaders. `brightPass`: first draws what glows, since no other pass has done so.
  static void BloomChain(RenderContext&, Resolution lowRes, const CinderPipelineAsset&, bool brightPass,
                         engine::Format frameBufferFormat);
  // Makes "_DOFFinal" from "_LowResFrameBuffer", and a copy for whoever has asked for a blurred picture.
  static void DOFChain(RenderContext&, Resolution lowRes, CinderPipelineAsset&);

 private:
  float m_avgLum = 0.5f;
};

}  // namespace game
