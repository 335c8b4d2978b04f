#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/battle/Objectives.h"
#include "game/data/ModeContainers.h"

namespace game {

// Straight from point to point.
struct Track {
  std::vector<Vec3> points;
  float Length() const;
  Vec3 At(float distance) const;
};

// How the payload stands. Every client moves it alike, and the master's is right.
struct WagonMotion {
  float distance = 0;         // metres along the track
  float captureProgress = 0;  // 1: it can be moved, for the rest of the battle
  float sinceLeft = 0;        // seconds without an attacker
  WagonDirection direction = WagonDirection::None;
  float speed = 0;  // metres a second, below 0 backwards

  bool Captured() const { return captureProgress >= 1; }
  // contact: who stands at it; isPushed: somebody is close enough for that.
  void Advance(const ZoneCrowd& contact, bool isPushed, const WagonContainer& rules, float seconds);
};

}  // namespace game
