#include "game/input/aim/AimRect.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"

namespace game {
namespace {

bool Hits(const Ray& ray, const Bounds& box) {
  float from = 0, to = std::numeric_limits<float>::infinity();
  for (int axis = 0; axis < 3; ++axis) {
    if (ray.direction[axis] == 0) {
      if (ray.origin[axis] < box.min[axis] || ray.origin[axis] > box.max[axis]) return false;
      continue;
    }
    const float a = (box.min[axis] - ray.origin[axis]) / ray.direction[axis];
    const float b = (box.max[axis] - ray.origin[axis]) / ray.direction[axis];
    from = std::max(from, std::min(a, b));
    to = std::min(to, std::max(a, b));
  }
  return from <= to;
}

}  // namespace

bool IsCenterOn(const Collider& target, const Camera& view, Vec3 shooter, const IAutoAimRectSettings& settings) {
  Bounds box = target.WorldBounds();
  const float away = glm::distance(box.Middle(), shooter);
  const float sides = settings.BoundsScaleDistanceFactorHorizontal(),
              top = settings.BoundsScaleDistanceFactorVertical();
  const Vec3 growth = std::max(0.0f, away - settings.RectScaleStartDistance()) * Vec3(sides, top, sides);
  box.min -= growth * 0.5f;
  box.max += growth * 0.5f;
  return Hits(view.ViewportRay({0.5f, 0.5f}), box);
}

}  // namespace game
