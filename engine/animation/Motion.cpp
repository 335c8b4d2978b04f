#include "engine/animation/Motion.h"

#include <algorithm>

namespace engine {

void TurnSpring::Push(Vec3 degrees) { m_speed += degrees; }

void TurnSpring::PushSoftly(Vec3 degrees, int steps) {
  if (steps <= 1) return Push(degrees);
  m_softPushes.push_back({degrees / static_cast<float>(steps), steps});
}

Vec3 TurnSpring::Advance() {
  for (SoftPush& push : m_softPushes) {
    m_speed += push.perStep;
    --push.steps;
  }
  std::erase_if(m_softPushes, [](const SoftPush& push) { return push.steps == 0; });
  m_speed = (m_speed - m_angle * stiffness) * damping;
  return m_angle += m_speed;
}

namespace {

// Four parabolas that meet where the result is 1. At `middle` each is lowest, with `floor` as the result.
float Bounce(float t) {
  constexpr float steepness = 7.5625f, width = 2.75f;
  const auto arc = [t](float middle, float floor) {
    const float away = t - middle / width;
    return steepness * away * away + floor;
  };
  if (t < 1 / width) return arc(0, 0);
  if (t < 2 / width) return arc(1.5f, 0.75f);
  if (t < 2.5f / width) return arc(2.25f, 0.9375f);
  return arc(2.625f, 0.984375f);
}

float Back(float t) {
  constexpr float overshoot = 1.70158f;  // goes past the end by a tenth of the way
  const float left = t - 1;
  return 1 + left * left * ((overshoot + 1) * left + overshoot);
}

}  // namespace

float Eased(Ease ease, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  switch (ease) {
    case Ease::Linear: return t;
    case Ease::In: return t * t;
    case Ease::Out: return t * (2 - t);
    case Ease::InOut: return t * t * (3 - 2 * t);
    case Ease::OutBack: return Back(t);
    case Ease::OutBounce: return Bounce(t);
  }
  return t;
}

}  // namespace engine
