#pragma once
#include <memory>
#include <optional>
#include <string>
#include "engine/assets/Record.h"
#include "engine/render/Pipeline.h"
#include "game/foundation/Game.h"

namespace game {

struct CinderPipelineQualitySettings : Asset {  // one for each preset
  std::string settingsName;
  bool dynamicLighting = true, directionalShadows = true, uniqueShadows = true;
  bool postProcessing = true, bloom = true, sharpening = true;
  float renderScale = 1, lodBias = 1, qualityCoefficient = 1;
  int MSAA = 4;
  engine::Format framebufferFormat = engine::Format::RGB10A2;

  static void Fields(auto&& field) {
    using T = CinderPipelineQualitySettings;
    field(Names<&T::settingsName, &T::dynamicLighting, &T::directionalShadows, &T::uniqueShadows, &T::postProcessing,
                &T::bloom, &T::sharpening, &T::renderScale, &T::lodBias, &T::qualityCoefficient, &T::MSAA,
                &T::framebufferFormat>);
  }
};

struct CinderPostProcessSettings : Asset {
  float bloomIntensity = 1, fishEye = 0, vignetting = 0;
  Color vignettingColor{0, 0, 0, 1}, cameraTintColor;
  float grayLevel = 0.5f, exposureMin = 0.2f, exposureMax = 2.5f;
  float adaptationSpeedRaise = 0.1f, adaptationSpeedFall = 0.1f;  // when it gets darker; brighter

  static void Fields(auto&& field) {
    using T = CinderPostProcessSettings;
    field(Names<&T::bloomIntensity, &T::fishEye, &T::vignetting, &T::vignettingColor, &T::cameraTintColor,
                &T::grayLevel, &T::exposureMin, &T::exposureMax, &T::adaptationSpeedRaise, &T::adaptationSpeedFall>);
  }
};

struct CinderPipelineLightingVolume {  // where lamps light things, on the ground plane; metres
  Vec2 center{0}, size{32};
  float cellSize = 2;
};

// Decides how every camera is drawn.
class CinderPipelineAsset : public RenderPipelineAsset {
 public:
  static Ref<CinderPipelineAsset> Current();  // none: another pipeline draws
  Ref<CinderPipelineQualitySettings> quality() const;
  void SetQuality(Ref<CinderPipelineQualitySettings>);
  Ref<CinderPostProcessSettings> postProcessSettings;          // the scene's, each frame
  std::optional<CinderPipelineLightingVolume> lightingVolume;  // none: no lamps
  bool lowPower = false;
  std::unique_ptr<RenderPipeline> CreatePipeline() override;

  void EnqueueDOF(Ref<Texture> into);  // the next blurred picture, once
};

}  // namespace game
