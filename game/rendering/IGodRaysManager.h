#pragma once

namespace game {

// A scene's shafts of light.
struct IGodRaysManager {
  virtual ~IGodRaysManager() = default;
  virtual void ChangeStateRays(bool on) = 0;  // all at once, until their turn comes to be looked at
};

}  // namespace game
