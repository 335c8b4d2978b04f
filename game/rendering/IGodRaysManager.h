#pragma once

namespace game {

// A scene's shafts of light.
struct IGodRaysManager {
  virtual ~IGodRaysManager() = default;
  // Shows or hides all shafts at once. The next frames decide about each again, by its distance from the eye.
  virtual void ChangeStateRays(bool on) = 0;
};

}  // namespace game
