#pragma once
#include "game/player/movement/MoveSettings.h"

namespace game {

// Who jumps again soon after landing doesn't get as high.
class JumpStrength {
 public:
  void Land(double now);                                                     // each frame on the ground
  float TakeOff(const JumpingSettings& settings, float factor, double now);  // metres a second

 private:
  float m_speed = 0;
  double m_landed = -1e9;
  bool m_isUp = false;
};

}  // namespace game
