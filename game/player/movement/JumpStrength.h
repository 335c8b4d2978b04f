#pragma once
#include "game/player/movement/MoveSettings.h"

namespace game {

// Makes jumps lower that follow soon after a landing.
class JumpStrength {
 public:
  void Land(double now);                                                     // called in each frame on the ground
  float TakeOff(const JumpingSettings& settings, float factor, double now);  // the jump's speed in metres a second

 private:
  float m_speed = 0;
  double m_landed = -1e9;
  bool m_isUp = false;
};

}  // namespace game
