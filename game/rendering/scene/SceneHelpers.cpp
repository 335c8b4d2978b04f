#include "game/rendering/scene/SceneHelpers.h"

#include "engine/core/Engine.h"
#include "engine/render/Light.h"
#include "game/foundation/ControllersManager.h"

namespace game {

void SceneDirectionalLightManager::ActivateLights(bool on) {
  for (const Ref<Light>& light : m_directionalLights) {
    if (light) light->Enable(on);
  }
}

void SceneDirectionalLightManager::OnCreate() { ControllersManager::Instance().AddController(*this); }
void ChildRotator::OnStart() {
  m_startRotation = Object().LocalRotation();
  m_lastPosition = Object().Root().Position();
}

void ChildRotator::OnFrame() {
  const Vec3 position = Object().Root().Position(), move = position - std::exchange(m_lastPosition, position);
  if (move != Vec3(0)) Object().SetRotation(LookRotation(Normalized(move)) * m_startRotation);
}

void LightBehaviorAuto::OnEnable() { m_startTime = Clock::Now(); }

void LightBehaviorAuto::OnFrame() {
  const Ref<Light> light = Object().Find<Light>();
  if (!light || GraphScaleX <= 0 || GraphScaleY == 0) return;
  const float passed = float(Clock::Now() - m_startTime);
  if (passed > GraphScaleX) m_startTime = Clock::Now();
  light->intensity = LightCurve.At(passed / GraphScaleX) / GraphScaleY;
}

static const Registered<SceneDirectionalLightManager> lights;
static const Registered<ChildRotator> rotator;
static const Registered<LightBehaviorAuto> flicker;

}  // namespace game
