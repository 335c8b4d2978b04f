/*
 * Converts between world space and the screen, and bounds angles. The rect checks compare a UI
 * rect's world corners with the device's screen, while the collider functions project world points
 * through the camera. The functions keep no state between calls, and the screen size is read anew
 * each time.
 */
#include "game/foundation/tools/ScreenUtils.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"

namespace game {

Vec2 UIUtils::WorldToCanvas(const UiRect& canvas, Vec3 world, const Camera& camera) {
  const Vec3 viewport = camera.ToViewport(world);
  if (viewport.z < 0) return {-900, -900};
  // Takes the middle of the viewport as zero: 0.75 across a canvas 800 wide gives 200.
  return (Vec2(viewport) - 0.5f) * canvas.Size();
}

Rect UIUtils::ScreenRect() { return {{0, 0}, {Device::Current().screenWidth, Device::Current().screenHeight}}; }

bool UIUtils::InScreen(const UiRect& rect) {
  const std::array<Vec3, 4> corners = rect.WorldCorners();  // below a canvas the world's unit is the pixel
  return ScreenRect().Contains(Vec2(corners[0])) && ScreenRect().Contains(Vec2(corners[2]));
}

bool UIUtils::OverlapsScreen(const UiRect& rect) {
  const std::array<Vec3, 4> corners = rect.WorldCorners();
  const Vec2 screen = ScreenRect().size;
  return corners[2].x > 0 && corners[2].y > 0 && corners[0].x < screen.x && corners[0].y < screen.y;
}

Rect ColliderUtils::CalculateBoxColliderScreenBounds(const Bounds& bounds, const Camera& camera, Vec3 expand) {
  Bounds seen = NoBounds;
  for (int corner = 0; corner < 8; ++corner) {
    // The three low bits of the counter pick the sides: 5, binary 101, gives (0.5, -0.5, 0.5). The
    // box grows by half of `expand` on each side.
    const Vec3 side((corner & 1) - 0.5f, (corner >> 1 & 1) - 0.5f, (corner >> 2) - 0.5f);
    const Vec3 at = camera.ToScreen(bounds.Middle() + side * (bounds.max - bounds.min + expand));
    seen = Joined(seen, {at, at});
  }
  return {Vec2(seen.min), Vec2(seen.max - seen.min)};
}

Rect ColliderUtils::ScreenRect(const Camera& camera, Vec3 middle, Vec2 size) {
  return {Vec2(camera.ToScreen(middle)) - size * 0.5f, size};
}

// Takes off or adds one turn at most, so it expects degrees from -540 to 540. With limits of -89
// and 89, -270 turns into 90 and then 89.
float CommonUtils::RestrictAngle(float degrees, float min, float max) {
  if (degrees > 180) {
    degrees -= 360;
  } else if (degrees < -180) {
    degrees += 360;
  }
  return std::max(std::min(degrees, max), min);
}

// Angle alone can't tell left from right. If `to` is more than 90 degrees away from `right`, it
// lies on the left, and 90 becomes 270.
float AngleUtils::angle360(Vec3 from, Vec3 to, Vec3 right) {
  const float angle = Angle(from, to);
  return Angle(right, to) > 90 ? 360 - angle : angle;
}

}  // namespace game
