#include "game/battle/objectives/WagonMotion.h"

#include <algorithm>

namespace game {

float Track::Length() const {
  float length = 0;
  for (std::size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1], points[i]);
  return length;
}

Vec3 Track::At(float distance) const {
  for (std::size_t i = 1; i < points.size(); ++i) {
    const float part = glm::distance(points[i - 1], points[i]);
    if (distance <= part) return glm::mix(points[i - 1], points[i], std::max(distance, 0.0f) / part);
    distance -= part;
  }
  return points.back();
}

void WagonMotion::Advance(const ZoneCrowd& contact, bool isPushed, const WagonContainer& rules, float seconds) {
  const bool isRolling = distance > 0;
  sinceLeft = contact.blue == 0 && isRolling ? sinceLeft + seconds : 0;
  direction = contact.blue > 0 && contact.red == 0 && isPushed   ? WagonDirection::Forward
              : sinceLeft > 0 && sinceLeft >= rules.regressDelay ? WagonDirection::Back
                                                                 : WagonDirection::None;
  if (!Captured()) {
    if (direction == WagonDirection::Forward) captureProgress += rules.forwardCaptureSpeed * seconds;
    captureProgress = std::min(captureProgress, 1.0f);
    return;
  }
  const int pushers = std::clamp(contact.blue, 1, static_cast<int>(rules.addSpeed.size()));
  const float more = rules.addSpeed[static_cast<std::size_t>(pushers - 1)];
  const float wanted = direction == WagonDirection::Forward ? rules.forwardWagonSpeed + more
                       : direction == WagonDirection::Back  ? -rules.backWagonSpeed - more
                                                            : 0;
  speed = MoveTowards(speed, wanted, (wanted > speed ? rules.acceleration : rules.braking) * seconds);
  distance += speed * seconds;
}

}  // namespace game
