#pragma once
#include "game/player/movement/MoveSettings.h"

namespace game {

// What the feet make of the stick: it has some weight, starts softly, and answers along a curve.
class MoveInput {
 public:
  // Once a frame. Inertia: none, the stick counts as it is.
  Vec2 Follow(Vec2 stick, const MoveSettings& settings, const InertionData* inertia, bool isStanding);

 private:
  Vec2 m_stick{0}, m_answer{0};
  float m_start = 0;  // the share that counts already
  bool m_wasStanding = false;
};

}  // namespace game
