#pragma once
#include "game/player/movement/MoveSettings.h"

namespace game {

// Turns what the stick says into what the feet do: with some inertia, a soft start, and along a curve.
class MoveInput {
 public:
  // Called once a frame. Without inertia the stick counts as it is.
  Vec2 Follow(Vec2 stick, const MoveSettings& settings, const InertionData* inertia, bool isStanding);

 private:
  Vec2 m_stick{0}, m_answer{0};
  float m_start = 0;  // the share of the stick's tilt that counts so far
  bool m_wasStanding = false;
};

}  // namespace game
