#pragma once
#include "engine/core/Random.h"
#include "game/foundation/Game.h"

namespace game {

// What percentages come to, draw by draw.
class ChanceArray {
 public:
  explicit ChanceArray(int percent, int percentOfThose = 0) : m_percent(percent), m_percentOfThose(percentOfThose) {}

  // 1 in so many of a hundred draws, in so many of those 2; else 0.
  int Draw() const { return !Happens(m_percent) ? 0 : Happens(m_percentOfThose) ? 2 : 1; }

 private:
  static bool Happens(int percent) { return Random::Shared().Below(100) < percent; }

  int m_percent, m_percentOfThose;
};

}  // namespace game
