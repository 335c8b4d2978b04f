#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/render/Mesh.h"
#include "engine/render/Pipeline.h"
#include "game/foundation/Game.h"

namespace game {

struct Float4Variable;

// A preset whose qualityCoefficient is at least `value` uses this `msaa`.
struct QualityMSAA {
  int msaa = 1;
  float value = 0;
};
struct QualityRenderTextureFormat {
  engine::Format renderTextureFormat = engine::Format::RGB10A2;
  float value = 0;
};

struct CinderPipelineQualitySettings : Asset {  // one for each preset
  std::string settingsName;
  std::vector<QualityMSAA> MSAASettings;  // the lowest `value` first
  std::vector<QualityRenderTextureFormat> frameBufferFormatSettings;
  bool dynamicLighting = true, directionalShadows = true, uniqueShadows = true;
  bool postProcessing = true, bloom = true, sharpening = true;
  bool subResolution = true;  // cameras that allow it draw fewer pixels than a large screen has
  float renderScale = 1, lodBias = 1, qualityCoefficient = 1;
  int MSAA = 4, shadowMapSize = 1024;
  engine::Format framebufferFormat = engine::Format::RGB10A2;

  void OnLoad() override;  // chooses MSAA and format by qualityCoefficient
  static void Fields(auto&& field) {
    using T = CinderPipelineQualitySettings;
    field(Names<&T::settingsName, &T::MSAASettings, &T::frameBufferFormatSettings, &T::dynamicLighting,
                &T::directionalShadows, &T::uniqueShadows, &T::postProcessing, &T::bloom, &T::sharpening,
                &T::subResolution, &T::renderScale, &T::lodBias, &T::qualityCoefficient, &T::MSAA, &T::shadowMapSize,
                &T::framebufferFormat>);
  }
};

struct PostProcessValues {
  float bloomIntensity = 1, fishEye = 0, vignetting = 0;
  Color vignettingColor{0, 0, 0, 1}, cameraTintColor;
  float grayLevel = 0.5f, exposureMin = 0.2f, exposureMax = 2.5f;
  float adaptationSpeedRaise = 0.1f, adaptationSpeedFall = 0.1f;  // raise: as it gets darker; fall: as it gets brighter

  bool operator==(const PostProcessValues&) const = default;
};
struct CinderPostProcessSettings : Asset, PostProcessValues {
  static void Fields(auto&& field) {
    using T = CinderPostProcessSettings;
    field(Names<&T::bloomIntensity, &T::fishEye, &T::vignetting, &T::vignettingColor, &T::cameraTintColor,
                &T::grayLevel, &T::exposureMin, &T::exposureMax, &T::adaptationSpeedRaise, &T::adaptationSpeedFall>);
  }
};

struct CinderPipelineLightingVolume {  // the area on the ground where lamps shine; metres
  Vec2 center{0}, size{32};
  float cellSize = 2;
};

// What all cameras share. The look-up textures are there for shaders that want them.
struct CinderPipelineResources : Asset {
  Ref<Material> defaultMaterial, defaultParticleMaterial, errorMaterial;
  Ref<Texture> blueNoise, falloffLut, ggxLut, ggxWaterLut, iridescensLut, skinLut;
  Ref<Mesh> quadMesh, gridMesh;  // both cover the screen; the grid can be bent

  static void Fields(auto&& field) {
    using T = CinderPipelineResources;
    field(Names<&T::defaultMaterial, &T::defaultParticleMaterial, &T::errorMaterial, &T::quadMesh, &T::gridMesh>);
    field(Names<&T::blueNoise, &T::falloffLut, &T::ggxLut, &T::ggxWaterLut, &T::iridescensLut, &T::skinLut>, Optional);
  }
};

// Decides how every camera is drawn.
class CinderPipelineAsset : public RenderPipelineAsset {
 public:
  static Ref<CinderPipelineAsset> Current();  // null: another pipeline draws

  // The active preset. Without one: default values.
  CinderPipelineQualitySettings& quality();
  void SetQuality(Ref<CinderPipelineQualitySettings> settings) { m_qualitySettings = settings; }

  Ref<Material> combinedPost, lowRes, bloomMaterial, DOFMaterial;
  float downSpread = 0.5f, upSpread = 1, DOFSpread = 1;
  bool DOF = false;                  // blurs every post-processed camera
  bool lowPower = false;             // 480 rows high, without lamps, shadows and effects
  bool bestForDevelopers = false;    // all effects at their best, whatever the preset
  Ref<Float4Variable> matrixOffset;  // moves the weapon in the player's hands
  Ref<CinderPipelineResources> resources;

  Ref<CinderPostProcessSettings> postProcessSettings;          // set by the scene in each frame
  std::optional<CinderPipelineLightingVolume> lightingVolume;  // unset: there are no lamps

  // Asks for one blurred picture, which the next frame draws into `into`. Only the last call before that frame counts.
  void EnqueueDOF(Ref<Texture> into);
  Ref<Texture> dofReturns;  // the texture that waits for its picture; null: none

  std::unique_ptr<RenderPipeline> CreatePipeline() override;
  Ref<Material> DefaultMaterial() const override { return resources ? resources->defaultMaterial : nullptr; }

  static void Fields(auto&& field) {
    using T = CinderPipelineAsset;
    field(Names<&T::m_qualitySettings, &T::combinedPost, &T::lowRes, &T::bloomMaterial, &T::DOFMaterial, &T::downSpread,
                &T::upSpread, &T::DOFSpread, &T::DOF, &T::lowPower, &T::resources>);
    field(Names<&T::matrixOffset>, Optional);
  }

 private:
  Ref<CinderPipelineQualitySettings> m_qualitySettings;
  CinderPipelineQualitySettings m_defaultQuality;
};

}  // namespace game
