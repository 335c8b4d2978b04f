#include "game/rendering/CinderPipelineAsset.h"

#include "game/rendering/DesignerValues.h"
#include "game/rendering/pipeline/CinderPipeline.h"

namespace game {

void CinderPipelineQualitySettings::OnLoad() {
  for (const QualityMSAA& choice : MSAASettings) {
    if (choice.value <= qualityCoefficient) MSAA = choice.msaa;
  }
  for (const QualityRenderTextureFormat& choice : frameBufferFormatSettings) {
    if (choice.value <= qualityCoefficient) framebufferFormat = choice.renderTextureFormat;
  }
}

Ref<CinderPipelineAsset> CinderPipelineAsset::Current() {
  return dynamic_cast<CinderPipelineAsset*>(Rendering::Pipeline().Get());
}

CinderPipelineQualitySettings& CinderPipelineAsset::quality() {
  return m_qualitySettings ? *m_qualitySettings : m_defaultQuality;
}

void CinderPipelineAsset::EnqueueDOF(Ref<Texture> into) {
  if (into) dofReturns = into;
}

std::unique_ptr<RenderPipeline> CinderPipelineAsset::CreatePipeline() {
  return std::make_unique<CinderPipeline>(*this);
}

static const Registered<CinderPipelineAsset> pipeline;
static const Registered<CinderPipelineResources> resources;
static const Registered<CinderPipelineQualitySettings> quality;
static const Registered<CinderPostProcessSettings> postProcess;
static const Registered<FloatVariable> number;
static const Registered<Float4Variable> fourNumbers;

}  // namespace game
