#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
class UiRect;
}  // namespace engine

namespace game {

struct UIUtils {
  // A point of the world on the canvas, from its centre. Behind the camera: (-900, -900).
  static Vec2 WorldToCanvas(const UiRect& canvas, Vec3 world, const Camera&);
  static Rect ScreenRect();
  static bool InScreen(const UiRect&);  // whether two opposite corners are on the screen
  static bool OverlapsScreen(const UiRect&);
};

struct ColliderUtils {
  // What the box covers on the screen, once `expand` has made it larger in the world.
  static Rect CalculateBoxColliderScreenBounds(const Bounds&, const Camera&, Vec3 expand = Vec3{0});
  static Rect ScreenRect(const Camera&, Vec3 middle, Vec2 size);
};

struct CommonUtils {
  static float RestrictAngle(float degrees, float min, float max);
};

struct AngleUtils {
  static float angle360(Vec3 from, Vec3 to, Vec3 right);  // clockwise, 0 to 360
};

}  // namespace game
