#pragma once
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Does nothing where the device can't.
struct Vibration {
  static void Vibrate(int milliseconds);  // only if the player wants it

  // Whatever the player wants. Milliseconds of rest and of vibration in turn; from `repeat` on again and again, -1: once.
  static void Vibrate(std::vector<int> pattern, int repeat);
  static void Cancel();  // the pattern
};

}  // namespace game
