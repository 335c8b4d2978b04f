#pragma once
#include "engine/core/Math.h"
#include "game/data/weapons/WeaponPreset.h"

namespace engine {
class Camera;
class Collider;
}  // namespace engine

namespace game {

// The view's centre lies on the target, or so near that the settings count it. They make far ones larger.
bool IsCenterOn(const Collider& target, const Camera& view, Vec3 shooter, const IAutoAimRectSettings& settings);

}  // namespace game
