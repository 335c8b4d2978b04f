#include "game/abilities/thrown/ThrowingAbilityController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/player/IPlayerMoveController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/weapons/guns/WeaponModel.h"

namespace game {

void ThrowingAbilityController::Init(IGamePlayerController& owner) {
  ActiveAbilityController::Init(owner);
  animationEventsController->grenadeActivedThrow += By(this, [this] {
    Throw();
    m_phase = Phase::Gone;
    ChangeMeshState(false);
  });
}

void ThrowingAbilityController::Reset() {
  ActiveAbilityController::Reset();
  m_phase = Phase::Idle;
}

bool ThrowingAbilityController::StartApply() {
  if (!ActiveAbilityController::StartApply()) return false;
  m_phase = Phase::Held;
  Object().SetActive(true);
  ChangeMeshState(true);
  MakeSound("Use");
  const Ref<Animator> animator = Object().Find<Animator>();
  AnimatorExtentions::SetBoolWithCheck(animator, "IsGrenadeAttack", false);
  AnimatorExtentions::SetTriggerWithCheck(animator, "StartGrenadeAttack");
  if (const auto animation = Owner().AnimationSyncController()) {
    animation->SetAnimatorController(PresetAs<WeaponActiveAbility>().animatorController);
    animation->AnimateGrenadeStart();
  }
  return true;
}

void ThrowingAbilityController::EndApply() {
  if (m_phase == Phase::Held) m_phase = Phase::Released;
}

void ThrowingAbilityController::OnUpdate() {
  ActiveAbilityController::OnUpdate();
  if (m_phase == Phase::Released && IsHandReady()) Attack();
  if (m_phase < Phase::Thrown || lastApplyTime >= Clock::Now()) return;
  m_phase = Phase::Idle;
  Object().SetActive(false);
  EndApplyHandler();
}

bool ThrowingAbilityController::IsHandReady() const {
  static const int stay = NameHash("Stay");
  const Ref<Animator> animator = Object().Find<Animator>();
  return animator->State().nameHash == stay && !animator->InTransition();
}

void ThrowingAbilityController::Attack() {
  m_phase = Phase::Thrown;
  lastApplyTime = Clock::Now() + TimeToAttack();
  Object().Find<Animator>()->SetBool("IsGrenadeAttack", true);
  if (const auto animation = Owner().AnimationSyncController()) animation->AnimateGrenadeAttack();
}

void ThrowingAbilityController::EndApplyHandler() {
  if (const auto animation = Owner().AnimationSyncController()) animation->StopGrenadeAttack();
  ActiveAbilityController::EndApplyHandler();
}

// Called by the animation, as the hand opens.
void ThrowingAbilityController::Throw() {
  const Ref<SceneObject> made = NetObject::Create(Thrown().prefabName, StartPoint(), Quat(1, 0, 0, 0));
  if (made) PerformThrow(*made->Find<ThrowableObject>(), ThrowForce());
}

float ThrowingAbilityController::TimeToAttack() const { return Thrown().timeToAttack; }

void ThrowingAbilityController::PerformThrow(ThrowableObject& thrown, Vec3 force) { thrown.ActivateThrow(force); }

// The throw is strongest at maxAngleDrop above the horizon, and weaker both above and below that.
Vec3 ThrowingAbilityController::ThrowForce() const {
  const ThrownAbility& preset = Thrown();
  const SceneObject& camera = CameraTransform();
  const Vec3 direction = camera.Forward() + camera.Rotation() * preset.throwCorrection;
  const float elevation = 90 + glm::degrees(std::asin(Normalized(direction).y)), best = 90 + preset.maxAngleDrop;
  const float strength = (elevation > best ? 2 * best - elevation : elevation) / best;

  const auto movement = Owner().PlayerMoveController();
  const Vec3 velocity = movement ? movement->Velocity() : Vec3(0);
  const float run = glm::length(velocity) * preset.impulseScale;
  const bool isForward = glm::dot(ProjectOnPlane(camera.Forward(), {0, 1, 0}), velocity) >= 0;
  return direction * std::max(strength * preset.speed + (isForward ? run : -run), preset.minSpeed) *
         preset.speedModifer;
}

// Close to a wall the hand would be behind the wall: then the throw starts near the eyes.
Vec3 ThrowingAbilityController::StartPoint() const {
  constexpr float armsLength = 1.2f, close = 0.4f;
  const SceneObject& camera = CameraTransform();
  if (Physics::Cast({camera.Position(), camera.Forward()}, armsLength,
                    Layers::GetLayerMasks({"Enemy", "Level", "Water"})))
    return camera.Position() + camera.Forward() * close;
  return WeaponModel::AsDrawn(m_projectileSpawn->Position(), *camera.Find<Camera>(), float(Thrown().fov));
}

void ThrowingAbilityController::ChangeMeshState(bool visible) const {
  for (const Ref<Renderer>& renderer : Object().FindAllInChildren<Renderer>(Which::All)) renderer->Enable(visible);
}

}  // namespace game
