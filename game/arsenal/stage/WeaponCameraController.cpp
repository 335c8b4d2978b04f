#include "game/arsenal/stage/WeaponCameraController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"

namespace game {
namespace {

// Wider screens get a narrower field of view, but only up to WidestAspect: else the weapon would no longer fit.
constexpr float UsualAspect = 1.8f, WidestAspect = 2.2f;

float Share(const Curve& curve, double seconds, float length) {
  const float part = length > 0 ? std::clamp(static_cast<float>(seconds) / length, 0.0f, 1.0f) : 1;
  return curve.empty() ? 1 : curve.At(part);
}

}  // namespace

void WeaponCameraController::SetHome(Home home) {
  m_home = home;
  m_previewMode = home == Home::Painting;  // the camera stays on the side that the player paints
  const Pose pose = HomePose();
  Camera()->Object().SetLocalPosition(pose.position);
  Camera()->Object().SetLocalRotation(pose.rotation);
  SetDefault();
}

WeaponCameraController::Pose WeaponCameraController::HomePose() const {
  const SceneObject& home = m_home == Home::FullScreen ? *m_fullScreenHomePosition : *m_paintingHomePosition;
  return {.position = Object().ToLocal(home.ToWorld(AdditiveOffset())),
          .rotation = glm::inverse(Object().Rotation()) * home.Rotation()};
}

void WeaponCameraController::ResetTransform() {
  m_isAtHome = true;
  InventoryCameraController::ResetTransform();
}

void WeaponCameraController::Touched() {
  const double now = Clock::RealNow(), back = SecondsOnWayHome();
  if (m_isAtHome) {
    m_leftHomeAt = now;
  } else if (back > 0) {  // the camera was on its way home, and turns back from there
    m_leftHomeAt = now - (1 - back / m_translateOnOrbitTime) * m_translateFromHomeTime;
  }
  m_lastTouch = now;
  m_isAtHome = false;
  m_lastTurn.reset();
}

void WeaponCameraController::OnFrame() {
  if (!IsInteractable) return;
  if (Input::Current().WentUp(KeyCode{'p'})) m_previewMode = !m_previewMode;
  if (m_previewMode && !m_isAtHome) Touched();
  const Device& device = Device::Current();
  const float aspect = static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight);
  Camera()->fieldOfView = DefaultFov() * (2 - std::min(aspect, WidestAspect) / UsualAspect);
  if (m_isAtHome) return MoveHome();
  const double back = SecondsOnWayHome();
  if (back > m_translateOnOrbitTime) return ResetTransform();
  if (back > 0) TurnBack(Share(m_translateOnOrbitCurve, back, m_translateOnOrbitTime));
  InventoryCameraController::OnFrame();
}

// Turns the camera home by the short way, however often the player has turned it round.
void WeaponCameraController::TurnBack(float share) {
  if (!m_lastTurn) {
    const Vec2 turn = CameraRotation() - InitialRotation();
    m_lastTurn = {turn.x, DeltaAngle(0, turn.y)};
  }
  TurnTo(InitialRotation() + *m_lastTurn * (1 - share));
}

// Below 0: the camera still waits before it goes home.
double WeaponCameraController::SecondsOnWayHome() const { return Clock::RealNow() - m_lastTouch - m_waitGoHome; }

void WeaponCameraController::MoveHome() {
  SceneObject& camera = Camera()->Object();
  const Pose home = HomePose();
  const float share = m_changeHomeSmooth > 0 ? std::min(Clock::FrameTime() / m_changeHomeSmooth, 1.0f) : 1;
  camera.SetLocalPosition(Lerp(camera.LocalPosition(), home.position, share));
  camera.SetLocalRotation(Slerp(camera.LocalRotation(), home.rotation, share));
}

float WeaponCameraController::Distance() const {
  const Ref<Renderer> mesh = m_weaponTransform->FindInChildren<Renderer>();
  const Bounds bounds = mesh ? mesh->WorldBounds() : Bounds{};
  const float half = (bounds.max.z - bounds.min.z) / 2;
  const float side = std::abs(std::sin(glm::radians(CameraRotation().y)));
  return Lerp(half + OrbitDistance(), OrbitDistance() * m_nearDistanceMod, side);
}

// The camera's pose on its way between home and the circle around the weapon. The way leads around the weapon: on a
// straight way home the camera would lose sight of it.
WeaponCameraController::Pose WeaponCameraController::TranslateInner() const {
  Pose home = HomePose();
  if (m_isAtHome) return home;
  const Quat turned = FromEuler({CameraRotation(), 0}) * glm::inverse(FromEuler({InitialRotation(), 0}));
  home = {.position = turned * home.position, .rotation = turned * home.rotation};
  const Pose orbit = Orbit(Distance());
  float away = Share(m_translateFromHomeCurve, Clock::RealNow() - m_leftHomeAt, m_translateFromHomeTime);
  const double back = SecondsOnWayHome();
  if (back > 0) away *= 1 - Share(m_translateOnOrbitCurve, back, m_translateOnOrbitTime);
  return {.position = Lerp(home.position, orbit.position, away),
          .rotation = Slerp(home.rotation, orbit.rotation, away)};
}

static const Registered<WeaponCameraController> registered;

}  // namespace game
