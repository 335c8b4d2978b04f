#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/rendering/pipeline/CinderPostProcess.h"

namespace game {

// Beside a camera: what the pipeline does for its picture. Cameras without this component get nothing extra.
struct CameraAdditionalData : Component {
  bool subResolution = false;  // fewer pixels than the screen has, sharpened
  bool lowResBuffer = false;   // keeps a small copy of the picture for later cameras: "_LowResFrameBuffer"
  bool autoExposure = false, postProcessing = false;
  Ref<CinderPostProcessSettings> postProcessSettings;  // null: the scene's

  CinderPostProcess cinderPostProcess;

  static void Fields(auto&& field) {
    using T = CameraAdditionalData;
    field(Names<&T::subResolution, &T::lowResBuffer, &T::autoExposure, &T::postProcessing>);
    field(Names<&T::postProcessSettings>, Optional);
  }
};

}  // namespace game
