#include "game/player/movement/JumpStrength.h"

#include <algorithm>

namespace game {

void JumpStrength::Land(double now) {
  if (m_isUp) m_landed = now;
  m_isUp = false;
}

float JumpStrength::TakeOff(const JumpingSettings& settings, float factor, double now) {
  const auto rest = static_cast<float>(now - m_landed);
  const float full = settings.jumpSpeed * factor;
  if (rest >= settings.degradingEffectDuration) {
    m_speed = full;
  } else if (!settings.recoverImmediately) {
    m_speed = Lerp(m_speed, full, rest / settings.degradingEffectDuration);
  }
  if (rest <= settings.timeBetweenJumps) {
    m_speed = std::max(m_speed * (1 - settings.degradingEffect), settings.minimumJumpSpeed);
  }
  m_isUp = true;
  return m_speed;
}

}  // namespace game
