#pragma once

namespace game {

// A scene's shafts of light.
struct IGodRaysManager {
  virtual ~IGodRaysManager() = default;
  virtual void ChangeStateRays(
      bool on) = 0;  // all of them; afterwards each is shown or hidden again by where the eye is
};

}  // namespace game
