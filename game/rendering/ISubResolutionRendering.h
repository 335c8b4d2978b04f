#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Texture;
}

namespace game {

// The look of the local player's camera.
struct ISubResolutionRendering {
  virtual ~ISubResolutionRendering() = default;
  virtual float Saturation() const = 0;  // 1: unchanged
  virtual void SetSaturation(float) = 0;
  virtual float Vignetting() const = 0;
  virtual void SetVignetting(float) = 0;
  virtual Color VignettingColor() const = 0;
  virtual void SetVignettingColor(Color) = 0;
  virtual void SetFishEyeSize(float) = 0;  // between 0 and 1; anything else: the usual size
  virtual void SetToDefaultFisheye() = 0;
  virtual void SetBloom(float intensity, float riseSeconds, float holdSeconds, float fallSeconds) = 0;
  virtual void SetBloomDefault() = 0;
  virtual void ChangeStateBloom(bool) = 0;
  virtual void ChangeStateSubResolution(bool) = 0;
  virtual Ref<Texture> CaptureDOFBackground() const = 0;  // a blurred picture of this moment; the caller owns it
};
struct ICameraEffectsManager {  // on the camera's object
  virtual ~ICameraEffectsManager() = default;
  virtual Ref<ISubResolutionRendering> SubResolutionRendering() const = 0;
};

}  // namespace game
