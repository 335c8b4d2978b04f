#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/battle/Objectives.h"
#include "game/data/ModeContainers.h"

namespace game {

// A way that leads straight from point to point.
struct Track {
  std::vector<Vec3> points;
  float Length() const;
  Vec3 At(float distance) const;
};

// Where the wagon is, and how it moves. Each client computes this, and corrects it by what the master reports.
struct WagonMotion {
  float distance = 0;         // metres along the track
  float captureProgress = 0;  // 1: the wagon can roll, for the rest of the battle
  float sinceLeft = 0;        // seconds without an attacker at the wagon
  WagonDirection direction = WagonDirection::None;
  float speed = 0;  // metres a second, below 0 backwards

  bool Captured() const { return captureProgress >= 1; }
  // contact: who is at the wagon; isPushed: an attacker is near enough to push it.
  void Advance(const ZoneCrowd& contact, bool isPushed, const WagonContainer& rules, float seconds);
};

}  // namespace game
