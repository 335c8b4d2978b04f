#pragma once
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Lets the device vibrate, if it can.
struct Vibration {
  static void Vibrate(int milliseconds);  // unless the player has switched vibration off

  // Even if the player has it off. Milliseconds of rest and of vibration in turn, repeated from `repeat` on; -1: once.
  static void Vibrate(std::vector<int> pattern, int repeat);
  static void Cancel();  // ends the pattern
};

}  // namespace game
