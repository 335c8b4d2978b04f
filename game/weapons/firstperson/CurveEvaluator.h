#pragma once
#include <algorithm>

#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "game/foundation/Game.h"

namespace game {

// Plays a motion once after each Restart.
class CurveEvaluator {
 public:
  void Restart() { m_time = 0; }
  // Called once a frame. The curve runs from 0 to 1 in `seconds`.
  float Update(const Curve& curve, float factor, float seconds) {
    m_time += Clock::FrameTime();
    return curve.At(seconds > 0 ? std::min(m_time / seconds, 1.0f) : 1) * factor;
  }

 private:
  float m_time = 0;
};

}  // namespace game
