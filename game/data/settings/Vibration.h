#pragma once
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Lets the device vibrate, if it can.
struct Vibration {
  static void Vibrate(int milliseconds);  // does nothing if the player has switched vibration off

  // Vibrates even if the player has switched vibration off. `pattern`: milliseconds of rest and of vibration in turn,
  // repeated from the index `repeat` on; -1: once.
  static void Vibrate(std::vector<int> pattern, int repeat);
  static void Cancel();  // ends the pattern
};

}  // namespace game
