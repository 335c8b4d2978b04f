#pragma once

namespace game {

// A scene's shafts of light.
struct IGodRaysManager {
  virtual ~IGodRaysManager() = default;
  // Shows or hides all of them. Afterwards each is shown or hidden again by where the eye is.
  virtual void ChangeStateRays(bool on) = 0;
};

}  // namespace game
