#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/input/IInputController.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/input/aim/TargetFinderController.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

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

// Whether the middle of the view lies on a target's box. The settings enlarge that box with the target's distance.
struct AimRectCalculator {
  Vec3 shooter;
  const IAutoAimRectSettings& settings;

  Bounds CurrentBounds(const Collider& target) const {
    Bounds box = target.WorldBounds();
    const float away = glm::distance(box.Middle(), shooter);
    const float sides = settings.BoundsScaleDistanceFactorHorizontal(),
                top = settings.BoundsScaleDistanceFactorVertical();
    const Vec3 growth = std::max(0.0f, away - settings.RectScaleStartDistance()) * Vec3(sides, top, sides);
    box.min -= growth * 0.5f;
    box.max += growth * 0.5f;
    return box;
  }
  bool CenterInRect(const Camera& view, const Collider& target) const {
    return Hits(view.ViewportRay({0.5f, 0.5f}), CurrentBounds(target));
  }
};

bool Moves(const Ref<IPlayerMoveController>& player) {
  const Vec3 way = player ? player->TransformVelocity() : Vec3(0);
  return glm::dot(way, way) > 0.0001f;
}

}  // namespace

// Helps a finger to keep the local player's view on an enemy: while the player or the enemy moves, the view is led
// towards the enemy.
class SupportAimController final : public PlayerComponent, public IAutoAimController {
 public:
  const IAutoAimSettingsContainer& Settings() const override { return *m_settings; }
  Ref<PlayerModel> CurrentTarget() const override { return m_currentTarget; }
  bool InRect() const override { return m_inRect; }

  bool CenterInRect(const IAutoAimRectSettings& ofWeapon) const override {
    const Ref<Collider> collider = ChooseCollider();
    return collider && AimRectCalculator{Object().Position(), ofWeapon}.CenterInRect(*m_mainCamera, *collider);
  }

  void OnPlayerInitialized() override {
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

  static void Fields(auto&& field) {
    PlayerComponent::Fields(field);
    field(Names<&SupportAimController::m_settings>);
  }

 private:
  void OnLateUpdate() {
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
    m_inRect = AimRectCalculator{Object().Position(), m_settings->Container()}.CenterInRect(*m_mainCamera, *collider);

    const Ref<IPlayerMoveController> mover = m_currentTarget->Controller->PlayerMoveController();
    m_resultVelocitySmoothed = Lerp(m_resultVelocitySmoothed, mover ? mover->TransformVelocity() : Vec3(0),
                                    Clock::SmoothFrameTime() * m_settings->Container().resultVelocitySmooth);
    const Vec3 way = collider->WorldBounds().Middle() - m_cameraHolder->Position();
    const float strength = Strength(Moves(mover)) * m_settings->GetDistanceMultipler(glm::length(way));
    if (strength > 0) LeadView(way + m_resultVelocitySmoothed, strength);
  }

  // The target's head or body, whichever is nearer to the middle of the view.
  Ref<Collider> ChooseCollider() const {
    if (!m_currentTarget || !m_currentTarget->Controller) return nullptr;
    const Ref<CharacterInfoModel> body = m_currentTarget->Controller->CharacterInfo();
    if (!body || !body->headAimCollider || !body->colliderAim) return nullptr;
    const auto aside = [this](const Collider& collider) {
      return glm::distance(Vec2(m_mainCamera->ToViewport(collider.WorldBounds().Middle())), Vec2(0.5f));
    };
    const Ref<Collider> head = body->headAimCollider;
    return aside(*body->colliderAim) < aside(*head) ? body->colliderAim : head;
  }

  // How strongly the view is led, 0 to 1. It is 1 while a finger turns the view, the view is on the target, and the
  // target or the player moves. Afterwards it falls to 0 within dropAutoAimTime.
  float Strength(bool targetMoves) {
    const bool turns = m_inputController->IsActiveCamFinger();
    if (m_inRect && turns && (targetMoves || Moves(m_playerMoveController))) m_lastAutoAimTime = Clock::Now();
    if (m_playerController->IsStunned() || (!turns && !m_inputController->IsActiveMoveFinger())) return 0;
    const float since = static_cast<float>(Clock::Now() - m_lastAutoAimTime);
    return 1 - std::clamp(since / m_settings->Container().dropAutoAimTime, 0.0f, 1.0f);
  }

  void LeadView(Vec3 way, float strength) {
    const float share = strength * m_settings->Container().rotationSpeed * Clock::SmoothFrameTime();
    const Quat now = m_cameraHolder->Rotation();
    const Vec3 led = ToEuler(Nlerp(now, LookRotation(way), share));
    m_cameraHolder->SetRotation(FromEuler({led.x, led.y, ToEuler(now).z}));
  }

  Ref<SupportAimSettingsContainer> m_settings;
  Ref<IGamePlayerController> m_playerController;
  Ref<IPlayerWeaponController> m_weaponController;
  Ref<IPlayerMoveController> m_playerMoveController;
  Ref<IInputController> m_inputController;
  Ref<TargetFinderController> m_targetController;
  Ref<Camera> m_mainCamera;
  Ref<SceneObject> m_cameraHolder;

  Ref<PlayerModel> m_currentTarget;
  bool m_inRect = false;
  double m_lastAutoAimTime = -1e9;
  Vec3 m_resultVelocitySmoothed{0};
};

static const Registered<SupportAimController> registered;

namespace {

// Slows the view down while it rests on an enemy whom the weapon could hit.
class CameraAimSensController final : public PlayerComponent {
 public:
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
