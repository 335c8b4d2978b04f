#include "game/foundation/tools/ScreenUtils.h"

#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"

namespace game {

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
