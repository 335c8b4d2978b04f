#include "game/input/cameras/CameraShake.h"

#include <cmath>
#include <numbers>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"

namespace game {

void CameraShake::ShakeAt(Vec3 explosion) {
  constexpr float Farthest = 15;  // metres
  for (const Ref<CameraShake>& camera : Scenes::FindAll<CameraShake>())
    if (glm::distance(camera->Object().Position(), explosion) < Farthest) camera->Shake();
}

void CameraShake::Shake() {
  Stop();
  const Ref<Camera> camera = Object().Find<Camera>();
  if (!camera || !camera->IsActiveAndEnabled()) return;
  SceneObject& parent = SceneObject::Create("CamShake");
  parent.SetParent(Object().Parent());
  m_originalCamPos = Object().LocalPosition();
  parent.SetLocalPosition(m_originalCamPos);
  parent.SetLocalRotation(Object().LocalRotation());
  Object().SetParent(parent);
  m_camShakeParent = parent;
  StartRoutine(Swing());
}

void CameraShake::Stop() {
  StopRoutines();
  Rest();
}

void CameraShake::Rest() {
  if (!m_camShakeParent) return;
  m_camShakeParent->SetLocalPosition(m_originalCamPos);
  Object().SetParent(m_camShakeParent->Parent());
  m_camShakeParent->Destroy();
  m_camShakeParent = nullptr;
}

Routine CameraShake::Swing() {
  for (float passed = 0; passed < duration; passed += Clock::FrameTime()) {
    const float swing = std::cos(passed * 60 / period * std::numbers::pi_v<float>);
    m_camShakeParent->SetLocalPosition(m_originalCamPos + Vec3(Power(duration - passed) * swing, 0));
    co_await nextFrame();
  }
  Rest();
}

// How wide the shake is: wider and wider until the last part of its time, ShakeHighTime, in which it fades.
Vec2 CameraShake::Power(float timeLeft) const {
  const float left = timeLeft / duration;
  return shakePower * ShakePowerMultiply *
         (left < ShakeHighTime ? left / ShakeHighTime : (1 - left) / (1 - ShakeHighTime));
}

static const Registered<CameraShake> registered;

}  // namespace game
