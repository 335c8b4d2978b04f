#include "game/foundation/tools/ScreenUtils.h"

#include <algorithm>
#include <limits>

#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"

namespace game {

Color Mixed(const Color& from, const Color& to, float share) {
  return {Lerp(from.r, to.r, share), Lerp(from.g, to.g, share), Lerp(from.b, to.b, share), Lerp(from.a, to.a, share)};
}

Vec2 UIUtils::WorldToCanvas(const UiRect& canvas, Vec3 world, const Camera& camera) {
  const Vec3 viewport = camera.ToViewport(world);
  if (viewport.z < 0) return {-900, -900};
  return (Vec2(viewport) - 0.5f) * canvas.Size();
}

bool UIUtils::InScreen(const UiRect& rect) {
  const Device& device = Device::Current();
  const Rect screen{{0, 0}, {device.screenWidth, device.screenHeight}};
  const std::array<Vec3, 4> corners = rect.WorldCorners();  // below a canvas the world's unit is the pixel
  return screen.Contains(Vec2(corners[0])) && screen.Contains(Vec2(corners[2]));
}

Rect ColliderUtils::CalculateBoxColliderScreenBounds(const Bounds& bounds, const Camera& camera, Vec3 expand) {
  const Vec3 ends[] = {bounds.min - expand / 2.0f, bounds.max + expand / 2.0f};
  Vec2 min(std::numeric_limits<float>::max()), max(-min);
  for (int corner = 0; corner < 8; ++corner) {
    const Vec2 point(camera.ToScreen({ends[corner & 1].x, ends[corner >> 1 & 1].y, ends[corner >> 2].z}));
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  return {min, max - min};
}

float CommonUtils::RestrictAngle(float degrees, float min, float max) {
  if (degrees > 180) degrees -= 360;
  if (degrees < -180) degrees += 360;
  return std::max(std::min(degrees, max), min);
}

float AngleUtils::angle360(Vec3 from, Vec3 to, Vec3 right) {
  const float angle = Angle(from, to);
  return Angle(right, to) > 90 ? 360 - angle : angle;
}

void Vibration::Vibrate(int milliseconds) {
  const Ref<IClientSettings> settings = TheGame::ioc().getClass<IClientSettings>();
  const auto& vibrate = Device::Current().vibrate;
  if (settings && settings->Controls().Vibration && vibrate) vibrate(milliseconds);
}

}  // namespace game
