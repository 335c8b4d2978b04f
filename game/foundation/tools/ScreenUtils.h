#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
class UiRect;
}  // namespace engine

namespace game {

struct UIUtils {
  // From the canvas's centre. Behind the camera: (-900, -900).
  static Vec2 WorldToCanvas(const UiRect& canvas, Vec3 world, const Camera&);
  static bool InScreen(const UiRect&);  // both its lower left and upper right corner
};

struct AngleUtils {
  static float angle360(Vec3 from, Vec3 to, Vec3 right);  // clockwise, 0 to 360
};

struct Vibration {
  static void Vibrate(int milliseconds);  // only if the player wants it
};

}  // namespace game
