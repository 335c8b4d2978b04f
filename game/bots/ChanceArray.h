#pragma once
#include "engine/core/Random.h"
#include "game/foundation/Game.h"

namespace game {

// Decides by chance whether something happens, like a hit, and whether something rarer comes with it, like a headshot.
class ChanceArray {
 public:
  explicit ChanceArray(int percent, int percentOfThose = 0) : m_percent(percent), m_percentOfThose(percentOfThose) {}

  // 0: neither happens; 1: only the first, like a hit; 2: also the rarer one, like a headshot.
  int Draw() const { return !Happens(m_percent) ? 0 : Happens(m_percentOfThose) ? 2 : 1; }

 private:
  static bool Happens(int percent) { return Random::Shared().Below(100) < percent; }

  int m_percent, m_percentOfThose;
};

}  // namespace game
