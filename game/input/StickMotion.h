#pragma once
#include <deque>

#include "engine/core/Math.h"
#include "game/data/players/InputSettingsContainer.h"

namespace game {

// Where a stick's knob stands as it follows a finger, in any unit. A finger that has left the rim must come back to it
// before the knob turns round, except in the default mode.
class StickMotion {
 public:
  Vec2 Follow(Vec2 fingerMove, const JoystickContainer& preset, float radius, double now);
  void Reset();

  static Vec2 WithoutDeadZones(Vec2 offset, const JoystickContainer& preset);  // puts it on an axis that is near

 private:
  Vec2 OnTheRim(float up, const JoystickContainer& preset, float radius, double now);
  float Trend(const JoystickContainer& preset) const;

  Vec2 m_offset{0};
  Vec2 m_finger{0};                // from where it landed
  float m_changeY = 0;             // how far the finger has moved up or down along the rim
  std::deque<float> m_savedSteps;  // the finger's last steps, upwards
  double m_freeUntil = 0;          // until then all steps along the rim count
};

}  // namespace game
