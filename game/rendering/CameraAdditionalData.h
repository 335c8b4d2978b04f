#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/rendering/pipeline/CinderPostProcess.h"

namespace game {

// Beside a camera: what the pipeline does for it. Without one: nothing extra.
struct CameraAdditionalData : Component {
  bool subResolution = false;  // fewer pixels than the screen has, sharpened
  bool lowResBuffer = false;   // "_LowResFrameBuffer" for what is drawn later
  bool autoExposure = false, postProcessing = false;
  Ref<CinderPostProcessSettings> postProcessSettings;  // none: the scene's

  CinderPostProcess cinderPostProcess;

  static void Fields(auto&& field) {
    using T = CameraAdditionalData;
    field(Names<&T::subResolution, &T::lowResBuffer, &T::autoExposure, &T::postProcessing>);
    field(Names<&T::postProcessSettings>, Optional);
  }
};

}  // namespace game
