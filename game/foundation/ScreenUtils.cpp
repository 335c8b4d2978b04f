/*
 * Brings angles into a range, measures them over a full turn, and vibrates if player and device
 * allow it.
 */
#include "game/foundation/ScreenUtils.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "game/data/IClientSettings.h"
#include "game/foundation/TheGame.h"

namespace game {

// Corrects by one turn at most, then clamps: 350 becomes -10, within -89 to 89. Expects degrees
// from -540 to 540.
float CommonUtils::RestrictAngle(float degrees, float min, float max) {
  if (degrees > 180) degrees -= 360;
  if (degrees < -180) degrees += 360;
  return std::max(std::min(degrees, max), min);
}

float AngleUtils::angle360(Vec3 from, Vec3 to, Vec3 right) {
  const float angle = Angle(from, to);
  // Angle() gives no more than 180, so a target away from `right` is counted the long way round:
  // 90 to the left becomes 270.
  return Angle(right, to) > 90 ? 360 - angle : angle;
}

void Vibration::Vibrate(int milliseconds) {
  const Ref<IClientSettings> settings = TheGame::ioc().getClass<IClientSettings>();
  const auto& vibrate = Device::Current().vibrate;
  // Does nothing without registered settings or a device function.
  if (settings && settings->Controls().Vibration && vibrate) vibrate(milliseconds);
}

}  // namespace game
