#include "game/player/movement/MoveInput.h"

#include <algorithm>

#include "engine/core/Engine.h"

namespace game {
namespace {

constexpr float Still = 1e-5f;  // a stick that is tilted less counts as released

Vec2 Clamped(Vec2 stick) { return stick / std::max(glm::length(stick), 1.0f); }

Vec2 WithInertia(Vec2 stick, Vec2 now, const InertionData& inertia) {
  now = Clamped(now);
  const float tilt = glm::length(now);
  const float rate = tilt == 0                   ? inertia.stopInertion
                     : tilt <= inertia.zoneValue ? inertia.speedInsideZone
                                                 : inertia.speedOutsideZone;
  return glm::clamp(stick, now - rate * Clock::FrameTime(), now + rate * Clock::FrameTime());
}

float Response(float tilt, const MoveSettings& settings) {
  if (!settings.useHardModifer) return settings.playerVelocityModifer.At(tilt);
  float lower = 0;
  for (const HardModifer& band : settings.velocityHardModifers) {
    if (tilt > lower && tilt < band.max) return band.value;
    lower = band.max;
  }
  return tilt;
}

}  // namespace

Vec2 MoveInput::Follow(Vec2 stick, const MoveSettings& settings, const InertionData* inertia, bool isStanding) {
  m_stick = inertia ? WithInertia(stick, m_stick, *inertia) : stick;
  if (isStanding != m_wasStanding) m_start = 0;
  m_wasStanding = isStanding;
  m_start = std::min(m_start + Clock::FrameTime() * settings.startInputSmooth, 1.0f);

  const float share = std::clamp(Clock::FrameTime() * settings.inputSmooth, 0.0f, 1.0f);
  const Vec2 wanted = settings.useInputSmooth ? glm::mix(m_answer, m_stick * m_start, share) : m_stick;
  m_answer = Clamped(wanted);
  const float tilt = glm::length(m_answer);
  return m_answer = tilt < Still ? Vec2(0) : m_answer / tilt * Response(tilt, settings);
}

}  // namespace game
