#pragma once
#include "engine/core/Random.h"
#include "game/foundation/Game.h"

namespace game {

// Draws lots: does something happen, and something rarer with it?
class ChanceArray {
 public:
  explicit ChanceArray(int percent, int percentOfThose = 0) : m_percent(percent), m_percentOfThose(percentOfThose) {}

  // 0: it doesn't; 1: it does; 2: the rarer thing, too.
  int Draw() const { return !Happens(m_percent) ? 0 : Happens(m_percentOfThose) ? 2 : 1; }

 private:
  static bool Happens(int percent) { return Random::Shared().Below(100) < percent; }

  int m_percent, m_percentOfThose;
};

}  // namespace game
