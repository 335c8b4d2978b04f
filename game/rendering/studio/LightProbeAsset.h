#pragma once
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/render/Light.h"
#include "game/foundation/Game.h"

namespace game {

// The light around things that are shown away from any map: nine coefficients a channel.
struct LightProbeAsset : Asset {
  std::vector<float> valuesR, valuesG, valuesB;

  static void Fields(auto&& field) {
    using T = LightProbeAsset;
    field(Names<&T::valuesR, &T::valuesG, &T::valuesB>);
  }
};

struct LightProbeGrabTool {
  static LightProbe LoadProbe(const LightProbeAsset&);  // missing coefficients are 0
};

// For developers: writes the falloff of lamps as a picture of four pixels, "Lut4.png" in the data folder.
struct LutGen {
  static bool LUT();
};

}  // namespace game
