#pragma once
#include <deque>

#include "engine/core/Math.h"
#include "game/data/players/InputSettingsContainer.h"

namespace game {

// Where a knob stands that follows a finger. Any unit; a finger that overshoots the rim has to come back first, except in
// the default mode.
class StickMotion {
 public:
  Vec2 Follow(Vec2 fingerMove, const JoystickContainer& preset, float radius, double now);
  void Reset();

  static Vec2 WithoutDeadZones(Vec2 offset, const JoystickContainer& preset);  // near an axis: exactly on it

 private:
  Vec2 OnTheRim(float up, const JoystickContainer& preset, float radius, double now);
  float Trend(const JoystickContainer& preset) const;

  Vec2 m_offset{0};
  Vec2 m_finger{0};                // from where it landed
  float m_changeY = 0;             // how far the finger has moved up or down along the rim
  std::deque<float> m_savedSteps;  // the last ones, upwards
  double m_freeUntil = 0;          // until then every step along the rim counts
};

}  // namespace game
