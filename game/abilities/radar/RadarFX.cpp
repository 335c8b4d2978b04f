#include "game/abilities/radar/RadarFX.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {

void RadarFX::Show(const SceneObject& prefab, Vec3 center, float radius, const Color& color, float seconds) {
  static const ShaderName front = "_Color", back = "_ColorBack";
  ObjectPool::CreatePool(prefab, 0);
  SceneObject& copy = ObjectPool::Spawn(prefab, {.position = center});
  Material& look = *copy.FindInChildren<Renderer>()->FirstMaterial();
  look.Set(front, color);
  look.Set(back, color);
  RadarFX& sphere = *copy.Find<RadarFX>();
  if (seconds > 0) sphere.effectTime = seconds;
  sphere.Play(radius);
  ObjectPool::Recycle(copy, sphere.effectTime);
}

void RadarFX::Play(float targetRadius) {
  Object().SetActive(true);
  radius = targetRadius;
  currentTime = 0;
  Grow();
}

void RadarFX::OnFrame() {
  currentTime += Clock::FrameTime();
  Grow();
  if (currentTime >= effectTime) Stop();
}

// The sphere dissolves as it grows.
void RadarFX::Grow() {
  static const ShaderName clip = "_Clip";
  const float part = std::min(currentTime / effectTime, 1.0f);
  Object().SetLocalScale(Vec3(radius * 2 * scaleCurve.At(part)));
  if (const auto look = Object().FindInChildren<Renderer>()) look->FirstMaterial()->Set(clip, part * part);
}

static const Registered<RadarFX> registered;

}  // namespace game
