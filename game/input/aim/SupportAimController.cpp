#include "game/input/aim/SupportAimController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/input/IInputController.h"
#include "game/input/aim/AimRect.h"
#include "game/input/aim/TargetFinderController.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IPlayerMoveController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

bool Moves(const Ref<IPlayerMoveController>& player) {
  const Vec3 way = player ? player->TransformVelocity() : Vec3(0);
  return glm::dot(way, way) > 0.0001f;
}

}  // namespace

Routine SupportAimController::InitializationImpl() { co_await nextFrame(); }

void SupportAimController::OnPlayerInitialized() {
  if (!Controller()->IsCurrentPlayer()) return;
  m_playerController = Object().Find<IGamePlayerController>();
  m_weaponController = m_playerController->PlayerWeaponController();
  m_playerMoveController = m_playerController->PlayerMoveController();
  m_targetController = Object().Find<TargetFinderController>();
  m_inputController = FindController<IInputController>();
  const Ref<CameraInfoModel> rig = m_playerController->CameraInfo();
  m_mainCamera = rig->mainCamera;
  m_cameraHolder = rig->cameraHolder;
  UpdateManager::Instance().LateUpdateEvt += {this, &SupportAimController::OnLateUpdate};
}

void SupportAimController::OnPlayerUnInitialized() {
  UpdateManager::Instance().LateUpdateEvt -= {this, &SupportAimController::OnLateUpdate};
  m_currentTarget = nullptr;
  m_inRect = false;
}

void SupportAimController::OnLateUpdate() {
  if (!m_settings->Container().Enabled() || !m_inputController || !m_targetController) return;
  const Ref<PlayerModel> target = m_targetController->AimTarget();
  if (m_currentTarget != target) m_resultVelocitySmoothed = Vec3(0);
  m_currentTarget = target;
  const Ref<Collider> collider = ChooseCollider();
  if (!collider) {
    m_currentTarget = nullptr;
    m_inRect = false;
    return;
  }
  if (m_weaponController && m_weaponController->IsAimOnEnemy()) return;
  m_inRect = IsCenterOn(*collider, *m_mainCamera, Object().Position(), m_settings->Container());

  const Ref<IPlayerMoveController> mover = m_currentTarget->Controller->PlayerMoveController();
  m_resultVelocitySmoothed = Lerp(m_resultVelocitySmoothed, mover ? mover->TransformVelocity() : Vec3(0),
                                  Clock::SmoothFrameTime() * m_settings->Container().resultVelocitySmooth);
  const Vec3 way = collider->WorldBounds().Middle() - m_cameraHolder->Position();
  const float strength = Strength(Moves(mover)) * m_settings->GetDistanceMultipler(glm::length(way));
  if (strength > 0) LeadView(way + m_resultVelocitySmoothed, strength);
}

Ref<Collider> SupportAimController::ChooseCollider() const {
  if (!m_currentTarget || !m_currentTarget->Controller) return nullptr;
  const Ref<CharacterInfoModel> body = m_currentTarget->Controller->CharacterInfo();
  if (!body || !body->headAimCollider || !body->colliderAim) return nullptr;
  const auto aside = [this](const Collider& collider) {
    return glm::distance(Vec2(m_mainCamera->ToViewport(collider.WorldBounds().Middle())), Vec2(0.5f));
  };
  const Ref<Collider> head = body->headAimCollider;
  return aside(*body->colliderAim) < aside(*head) ? body->colliderAim : head;
}

// Full while the finger keeps the middle on a target and one of both moves; then less and less.
float SupportAimController::Strength(bool targetMoves) {
  const bool turns = m_inputController->IsActiveCamFinger();
  if (m_inRect && turns && (targetMoves || Moves(m_playerMoveController))) m_lastAutoAimTime = Clock::Now();
  if (!turns && !m_inputController->IsActiveMoveFinger()) return 0;
  const float since = static_cast<float>(Clock::Now() - m_lastAutoAimTime);
  return 1 - std::clamp(since / m_settings->Container().dropAutoAimTime, 0.0f, 1.0f);
}

void SupportAimController::LeadView(Vec3 way, float strength) {
  const float share = strength * m_settings->Container().rotationSpeed * Clock::SmoothFrameTime();
  const Quat now = m_cameraHolder->Rotation();
  const Vec3 led = ToEuler(Nlerp(now, LookRotation(way), share));
  m_cameraHolder->SetRotation(FromEuler({led.x, led.y, ToEuler(now).z}));
}

bool SupportAimController::CenterInRect(const IAutoAimRectSettings& ofWeapon) const {
  const Ref<Collider> collider = ChooseCollider();
  return collider && IsCenterOn(*collider, *m_mainCamera, Object().Position(), ofWeapon);
}

static const Registered<SupportAimController> registered;

namespace {

// Slows the view down while it rests on an enemy whom the weapon could hit.
class CameraAimSensController final : public PlayerComponent {
 public:
  Routine InitializationImpl() override { co_await nextFrame(); }
  void OnPlayerInitialized() override {
    if (!Controller()->IsCurrentPlayer()) return;
    m_camera = Object().Find<IPlayerCameraController>();
    m_help = Object().Find<IAutoAimController>();
    m_targetFinder = Object().Find<ITargetFinderController>();
    m_weapons = Object().Find<IPlayerWeaponController>();
    m_input = FindController<IInputController>();
    if (m_camera && m_help && m_targetFinder && m_weapons && m_input)
      UpdateManager::Instance().UpdateEvt += {this, &CameraAimSensController::UpdateNonBeh};
  }
  void OnPlayerUnInitialized() override {
    UpdateManager::Instance().UpdateEvt -= {this, &CameraAimSensController::UpdateNonBeh};
  }

 private:
  void UpdateNonBeh() {
    const bool slow = m_input->IsActiveCamFinger() && m_targetFinder->Target() && m_weapons->IsAimOnEnemy();
    if (slow == std::exchange(m_isSlow, slow)) return;
    m_camera->ChangeSensCam(slow ? m_help->Settings().PercentFromMaxSens() : 1);
  }

  Ref<IPlayerCameraController> m_camera;
  Ref<IAutoAimController> m_help;
  Ref<ITargetFinderController> m_targetFinder;
  Ref<IPlayerWeaponController> m_weapons;
  Ref<IInputController> m_input;
  bool m_isSlow = false;
};
const Registered<CameraAimSensController> registeredSlowdown;

}  // namespace
}  // namespace game
