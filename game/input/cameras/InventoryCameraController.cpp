#include "game/input/cameras/InventoryCameraController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

// Factor on how far a figure stands beside a menu: below 1 on narrow screens, whose edge would cut the figure off.
float WidthForWhatStandsAside(const Camera& camera) {
  constexpr float Usual = 4 / 3.0f;
  return std::min(camera.Size().x / camera.Size().y / Usual, 1.0f);
}

}  // namespace

void InventoryCameraController::OnCreate() { SetDefault(); }

void InventoryCameraController::OnEnable() { ControllersManager::Instance().AddController(*this); }
void InventoryCameraController::OnDisable() { ControllersManager::Instance().RemoveController(*this); }

void InventoryCameraController::SetDefault() {
  const Vec3 angles = ToEuler(m_targetCamera->Object().LocalRotation());
  m_initialCameraRotation = {DeltaAngle(0, angles.x), angles.y};
  m_currentCameraOffset = m_cameraOffset;
  m_cameraAdditiveOffset = Vec3(0);
  ResetTransform();
}

void InventoryCameraController::ResetTransform() {
  m_currentCameraRotation = m_targetCameraRotation = m_initialCameraRotation;
  m_zoomDistance = 0;
  Apply();
}

void InventoryCameraController::Navigate(Vec2 input) {
  m_targetCameraRotation += Vec2(-input.y, input.x) * m_rotationSens;
}

void InventoryCameraController::Zoom(float input) {
  m_zoomDistance = std::clamp(m_zoomDistance + m_zoomSens * input * 0.001f, m_minZoomDistance, m_maxZoomDistance);
}

void InventoryCameraController::SetMinMaxY(float minY, float maxY) {
  m_cameraMinY = minY;
  m_cameraMaxY = maxY;
}

float InventoryCameraController::Nearness() const {
  return InverseLerp(m_maxZoomDistance, m_minZoomDistance, m_zoomDistance);
}

void InventoryCameraController::OnFrame() {
  const float freedom = m_checkZoomOnCameraY ? Lerp(1, Nearness(), m_rotationZoomFactorWeight) : 1;
  m_targetCameraRotation.x = std::clamp(m_targetCameraRotation.x, freedom * m_cameraMinY, freedom * m_cameraMaxY);
  const float share = std::min(Clock::FrameTime() * 10, 1.0f);
  const float aside = WidthForWhatStandsAside(*m_targetCamera) * (1 - freedom * m_zoomOffsetFactor);
  const Vec3 additional = m_cameraAdditiveOffset * Vec3(aside, 1, 1);
  m_currentCameraOffset = Lerp(m_currentCameraOffset, m_cameraOffset + additional, share);
  m_currentCameraRotation = glm::mix(m_currentCameraRotation, m_targetCameraRotation, share);
  Apply();
}

InventoryCameraController::Pose InventoryCameraController::Orbit(float distance) const {
  const Quat rotation = FromEuler({m_currentCameraRotation, 0});
  const float height = Lerp(m_cameraMinHeight, m_cameraMaxHeight, Nearness());
  const Vec3 back{0, 0, -distance - m_zoomDistance};
  return {.position = rotation * (back + m_currentCameraOffset) + Vec3(0, height, 0), .rotation = rotation};
}

void InventoryCameraController::Apply() {
  const Pose pose = TranslateInner();
  m_targetCamera->Object().SetLocalRotation(pose.rotation);
  m_targetCamera->Object().SetLocalPosition(pose.position);
}

static const Registered<InventoryCameraController> registered;

}  // namespace game
