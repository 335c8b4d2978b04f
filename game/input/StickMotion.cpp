#include "game/input/StickMotion.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace game {
namespace {

Vec2 Shortened(Vec2 v, float length) { return Vec2(ClampLength(Vec3(v, 0), length)); }

float DegreesFromAxis(float along, float across) { return glm::degrees(std::atan2(std::abs(across), std::abs(along))); }

}  // namespace

Vec2 StickMotion::Follow(Vec2 fingerMove, const JoystickContainer& preset, float radius, double now) {
  using enum JoystickContainer::JoysticModes;
  m_finger += fingerMove;
  if (preset.mode == Direction) {
    m_offset = m_finger;
  } else if (preset.mode != VectorOffset) {
    m_offset += fingerMove;
  } else if (std::abs(m_finger.x) < radius && std::abs(m_finger.y) < radius) {
    m_offset = m_finger + Vec2(0, m_changeY);
  } else {
    m_offset = OnTheRim(fingerMove.y, preset, radius, now);
  }
  m_offset = Shortened(m_offset, radius);
  return m_offset;
}

// Where the knob stands for a finger beyond the rim: on the rim in the finger's direction, but higher by m_changeY.
// The finger's moves up add to m_changeY. Its moves down take from it only for `timeForChange` seconds after a clear
// move down.
Vec2 StickMotion::OnTheRim(float up, const JoystickContainer& preset, float radius, double now) {
  m_savedSteps.push_back(up);
  if (std::ssize(m_savedSteps) > preset.countPoints) m_savedSteps.pop_front();
  const float trend = Trend(preset);
  if (trend < -preset.minDelta) m_freeUntil = now + preset.timeForChange;
  if (now < m_freeUntil || (up > 0 && trend > 0)) m_changeY += up;
  m_changeY = std::clamp(m_changeY, m_finger.y < -radius ? 0 : -2 * radius, m_finger.y > radius ? 0 : 2 * radius);
  return glm::normalize(m_finger) * radius + Vec2(0, m_changeY);
}

float StickMotion::Trend(const JoystickContainer& preset) const {
  if (m_savedSteps.empty() || std::ssize(m_savedSteps) != preset.countPoints) return 0;
  return std::accumulate(m_savedSteps.begin(), m_savedSteps.end(), 0.0f) / float(preset.countPoints);
}

void StickMotion::Reset() {
  const double freeUntil = m_freeUntil;
  *this = {};
  m_freeUntil = freeUntil;
}

Vec2 StickMotion::WithoutDeadZones(Vec2 offset, const JoystickContainer& preset) {
  if (DegreesFromAxis(offset.x, offset.y) < preset.DeadZoneHAngle()) offset.y = 0;
  if (DegreesFromAxis(offset.y, offset.x) < preset.DeadZoneVAngle()) offset.x = 0;
  return offset;
}

}  // namespace game
