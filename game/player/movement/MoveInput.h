#pragma once
#include "game/player/movement/MoveSettings.h"

namespace game {

// Smooths the stick before it moves the player: with inertia, a soft start and a curve.
class MoveInput {
 public:
  // Called in each frame, in a long one several times. Null `inertia`: the stick has none.
  Vec2 Follow(Vec2 stick, const MoveSettings& settings, const InertionData* inertia, bool isStanding);

 private:
  Vec2 m_stick{0}, m_answer{0};
  float m_start = 0;  // the share of the stick's tilt that counts; grows to 1 after each start and stop
  bool m_wasStanding = false;
};

}  // namespace game
