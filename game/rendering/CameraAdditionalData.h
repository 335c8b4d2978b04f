#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct CinderPostProcessSettings;

// Beside a camera: what the pipeline does for it. Without one: nothing extra.
struct CameraAdditionalData : Component {
  bool subResolution = false, lowResBuffer = false, autoExposure = false, postProcessing = false;
  Ref<CinderPostProcessSettings> postProcessSettings;  // none: the scene's

  static void Fields(auto&& field) {
    using T = CameraAdditionalData;
    field(Names<&T::subResolution, &T::lowResBuffer, &T::autoExposure, &T::postProcessing, &T::postProcessSettings>);
  }
};

}  // namespace game
