#pragma once
#include <deque>

#include "engine/core/Math.h"
#include "game/data/players/InputSettingsContainer.h"

namespace game {

// Where a stick's knob stands as it follows a finger, in any unit. The finger may go beyond the rim, the knob can't.
// JoysticModes differ in when the knob leaves the rim again. Default: as soon as the finger turns back. Direction: once
// the finger itself is inside the rim. VectorOffset: like Direction, but see OnTheRim for moves up and down.
class StickMotion {
 public:
  Vec2 Follow(Vec2 fingerMove, const JoystickContainer& preset, float radius, double now);
  void Reset();

  static Vec2 WithoutDeadZones(Vec2 offset, const JoystickContainer& preset);  // an offset near an axis moves onto it

 private:
  Vec2 OnTheRim(float up, const JoystickContainer& preset, float radius, double now);
  float Trend(const JoystickContainer& preset) const;

  Vec2 m_offset{0};
  Vec2 m_finger{0};                // the finger's way since it landed
  float m_changeY = 0;             // how far OnTheRim has raised the knob; below 0: lowered
  std::deque<float> m_savedSteps;  // how far up the finger went in each of its last steps
  double m_freeUntil = 0;          // until this game time m_changeY follows the finger down, too, not only up
};

}  // namespace game
