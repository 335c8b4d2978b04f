/*
 * Turns a preset into the values a frame is drawn with, and picks the size of the picture.
 * UpdateQualitySettings replaces the whole struct, so an override has to be applied after it.
 * ChooseResolution then reads subResolution and renderScale, which neither override touches.
 */
#include "game/rendering/pipeline/CinderPipelineQuality.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/render/Pipeline.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/rendering/pipeline/CinderPipelineCommon.h"

namespace game {

// The detail bias also goes into the engine's global setting. A shadow map size of 0 or less
// becomes 1.
void CinderPipelineQuality::UpdateQualitySettings(const CinderPipelineQualitySettings& preset) {
  Rendering::LodBias() = preset.lodBias;
  *this = {.MSAA = preset.MSAA,
           .shadowMapSize = std::clamp(preset.shadowMapSize, 1, 4096),
           .frameBufferFormat = preset.framebufferFormat,
           .dynamicLighting = preset.dynamicLighting,
           .directionalShadows = preset.directionalShadows,
           .uniqueShadows = preset.uniqueShadows,
           .postProcessing = preset.postProcessing,
           .bloom = preset.bloom,
           .sharpening = preset.sharpening,
           .subResolution = preset.subResolution,
           .renderScale = preset.renderScale,
           .lodBias = preset.lodBias};
}

void CinderPipelineQuality::OverrideLowPower() {
  MSAA = 1;
  frameBufferFormat = Format::RGB565;
  dynamicLighting = directionalShadows = uniqueShadows = postProcessing = bloom = sharpening = false;
}

void CinderPipelineQuality::OverrideHQDev() {
  Shaders::SetKeyword(CinderPipelineCommon::Keyword::HQ_DEV, true);
  MSAA = 8;
  frameBufferFormat = Format::RGBA32F;
  dynamicLighting = directionalShadows = uniqueShadows = postProcessing = bloom = sharpening = true;
}

float CinderPipelineQuality::ChooseHeightResolution() {
  const int height = Device::Current().screenHeight;
  const float share = float(height) / 720;
  if (share < 1.2f) return float(height);
  // Both comparisons with 1.2 are strict: a height of 864 is halved to 432, while 865 gives 720.
  return share > 1.2f && share < 1.6f ? 720.f : float(height / 2);
}

Resolution CinderPipelineQuality::ChooseResolution(bool mayBeSmaller, Ref<Texture> target) const {
  // A target's own size outranks both the screen and the scale.
  if (target) return {target->Settings().width, target->Settings().height};
  const Device& device = Device::Current();
  if (!mayBeSmaller || !subResolution) return {device.screenWidth, device.screenHeight};
  const float scale = renderScale >= 0.1f ? renderScale : 0.1f;  // also if renderScale isn't a number
  const float height = ChooseHeightResolution();
  // The calculation below could round the width down by a pixel, and the picture would have to be scaled.
  if (scale == 1 && height == float(device.screenHeight)) return {device.screenWidth, device.screenHeight};
  // Keeps the screen's proportions: 2400 by 1080 has a height of 720, so the width is 720 * 2.222
  // = 1600. Scaled by 0.1, that gives 160 by 72.
  const float width = height * (float(device.screenWidth) / float(device.screenHeight));
  return {int(std::floor(width * scale)), int(std::floor(height * scale))};
}

}  // namespace game
