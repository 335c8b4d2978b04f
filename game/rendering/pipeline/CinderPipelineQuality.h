#pragma once
#include "engine/core/Math.h"
#include "engine/render/Texture.h"
#include "game/foundation/Game.h"

namespace game {

struct CinderPipelineQualitySettings;

struct Resolution {
  int width = 0, height = 0;
  bool operator==(const Resolution&) const = default;
};

// The active preset as this frame uses it.
struct CinderPipelineQuality {
  int MSAA = 4, shadowMapSize = 1024;
  engine::Format frameBufferFormat = engine::Format::RGBA16F;
  bool dynamicLighting = true, directionalShadows = true, uniqueShadows = true;
  bool postProcessing = true, bloom = true, sharpening = true, subResolution = true;
  float renderScale = 1, lodBias = 1;

  void UpdateQualitySettings(const CinderPipelineQualitySettings&);  // called as each frame begins; ends both overrides
  void OverrideLowPower();
  void OverrideHQDev();

  Resolution ChooseResolution(bool mayBeSmaller, Ref<Texture> target) const;
  static float ChooseHeightResolution();  // height in pixels, for cameras that may draw fewer than the screen has
};

}  // namespace game
