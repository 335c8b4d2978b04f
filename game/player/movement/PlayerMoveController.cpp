#include "game/player/movement/PlayerMoveController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/input/IInputController.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/player/movement/FirstPersonGait.h"
#include "game/player/movement/TackleController.h"
#include "game/player/movement/ThirdPersonGait.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

constexpr Vec3 Up{0, 1, 0};
constexpr float Step = 1 / 60.0f;  // seconds; designers tuned the numbers with steps of that length

// This frame's length in steps of 1/60 s, for values that are tuned per step.
float TunedSteps() { return Clock::FrameTime() / Step; }

Vec3 Level(Vec3 vector) { return Normalized(ProjectOnPlane(vector, Up)); }

}  // namespace

void PlayerMoveController::OnCreate() {
  PlayerComponent::OnCreate();
  m_player = Object().Find<IGamePlayerController>();
  m_body = Object().Find<CharacterController>();
  m_state = Object().Find<PlayerStateController>();
  m_tackle = Object().Find<TackleController>();
  m_transformView = Object().Find<PhotonTransformViewCustom>();
}

Routine PlayerMoveController::InitializationImpl() {
  co_await nextFrame();
  co_await until([this] { return bool(m_scene = FindController<IBattleSceneController>()); });
}

void PlayerMoveController::OnPlayerInitialized() {
  StartAt(Object().Position());
  m_player->LocalPlayerRespawned += {this, &PlayerMoveController::OnRespawn};
  m_player->RemotePlayerRespawned += By(this, [this] {
    // If the player's state has come before this event, the player stands already.
    if (m_isDead || m_locallyDead) SetDead(false);
  });
  if (m_player->IsCurrentPlayer()) return SetUpLocal();
  if (!m_player->IsBotControl()) m_thirdPerson = Object().Add<ThirdPersonGait>();
}

void PlayerMoveController::SetUpLocal() {
  m_input = FindController<IInputController>();
  m_input->Tackle += {this, &PlayerMoveController::TryStartTackle};
  m_cameraHolder = m_player->CameraInfo()->cameraHolder;
  m_firstPerson = Object().Add<FirstPersonGait>();
  m_abilities = m_player->PlayerAbilityController();
  if (const Ref<RuntimePlayerSkinController> skin = m_player->SkinController()) {
    skin->Updated += {this, &PlayerMoveController::UpdateSpeedBuffs};
    UpdateSpeedBuffs();
  }
  if (m_state) m_state->StateChanged += {this, &PlayerMoveController::OnPlayerStateChanged};
}

void PlayerMoveController::UpdateSpeedBuffs() {
  m_speedBuffs = m_player->SkinController()->GetAllAbilities();
  std::erase_if(m_speedBuffs, [](const auto& ability) { return ability->type != ArmorAbilityType::SpeedBonus; });
}

// Forgets how the player has moved so far: it was put at `position`.
void PlayerMoveController::StartAt(Vec3 position) {
  m_motion = {};
  m_lastPosition = m_lastGroundedPosition = position;
}

void PlayerMoveController::SpawnStartMovement() {
  SceneObject& player = Object();
  player.SetPosition(player.Position() + player.Forward() * spawnPointOffset.z + player.Up() * spawnPointOffset.y);
}

void PlayerMoveController::OnFrame() {
  if (!PlayerInitialized()) return;
  if (m_player->IsCurrentPlayer()) return InSteps(Step, [this] { TakeStep(); });
  Measure();
  if (m_thirdPerson) m_thirdPerson->Show();
}

void PlayerMoveController::TakeStep() {
  Measure();
  if (!m_isDead) Walk();
  if (m_tackle) m_tackle->Advance();
  Stepped.Raise();
}

void PlayerMoveController::Measure() {
  constexpr float Leap = 1;  // metres in a step: whoever gets farther was put there, and hasn't run
  const Vec3 way = Object().Position() - m_lastPosition;
  m_way = glm::length(way) < Leap * TunedSteps() ? way / TunedSteps() : Vec3(0);
  m_lastPosition = Object().Position();
  m_grounded = IsOnGround();
}

bool PlayerMoveController::IsOnGround() const {
  const float radius = m_player->IsCurrentPlayer() ? fpsGroundCheckerRadius : tpsGroundCheckerRadius;
  const Vec3 feet = Object().Position() + m_body->center - Up * (m_body->height / 2);
  return !Physics::Overlap(feet, radius, groundIs).empty();
}

void PlayerMoveController::Walk() {
  ReturnIntoMap();
  CountAir();
  const Stride stride = TakeStride();
  m_firstPerson->Show(stride);
  if (m_way != Vec3(0)) Broadcaster::Raise(LocalPlayerMoved{m_way * TunedSteps()});
  Steer(stride);
  TellOthers(stride);
  if (m_grounded) m_lastGroundedPosition = m_lastPosition;
}

void PlayerMoveController::ReturnIntoMap() {
  if (Object().Position().y >= fallLimit) return;
  Object().SetPosition(m_lastGroundedPosition);
  StartAt(m_lastGroundedPosition);
}

void PlayerMoveController::CountAir() {
  const PlayerState state = m_state->CurrentState();
  if (!m_grounded) {
    m_motion.airTime += Clock::FrameTime();
    if (m_body->Velocity().y <= 0) m_motion.fallTime += Clock::FrameTime();
    if (m_motion.airTime >= jumpTimeThreshold && state != Jumping && state != JumpPad) m_state->SetState(Jumping);
    return;
  }
  if (state == Jumping) m_state->SetState(Idle);
  if (m_motion.airTime > jumpTimeThreshold && state != Tackle) m_firstPerson->Land(m_motion.fallTime);
  if (m_motion.fallTime > jumpingSettings.minimumFallTime) {
    Broadcaster::Raise(LocalPlayerJumped{false});
  }
  m_motion.airTime = m_motion.fallTime = 0;
}

Stride PlayerMoveController::TakeStride() {
  Stride stride{.stick = m_input->GetMoveAccel()};
  const InertionDataCollection& inertia = inputSettingsPreset->inertionData;
  stride.input =
      m_motion.input.Follow(stride.stick, *this, inertia.GetData(m_state->CurrentState() == Jumping ? "Jump" : "Main"),
                            /*isStanding=*/m_body->Velocity() == Vec3(0));
  SetState(!m_grounded               ? PlayerPhysicalState::Fall
           : stride.input == Vec2(0) ? PlayerPhysicalState::Stand
                                     : PlayerPhysicalState::Move);

  const float tilt = glm::length(stride.stick);
  stride.speed = MoveTowards(m_motion.speed, SpeedFor(glm::length(stride.input), tilt),
                             speedInterpolation * inputInterpolationCurve.At(tilt) * TunedSteps());
  m_motion.speed = tilt > 0 ? stride.speed : 0;
  stride.direction = Level(Ahead() * stride.input.y + m_cameraHolder->Right() * stride.input.x);
  return stride;
}

// The player's speed in metres a second.
float PlayerMoveController::SpeedFor(float tilt, float stick) {
  const float angle = m_input->GetAngleMove();
  m_inSprint = angle < sprintAngle && stick > sprintInput;
  const Ref<IWeaponController> weapon = m_firstPerson->Weapon();
  const float speed = m_scene->PlayerPreset().speedRun * tilt * (weapon ? weapon->MoveSpeedModifier() : 1) *
                      AnglePenalty(angle) * SkinBonus() * (m_inSprint ? 1 + sprintBuff : 1);
  const Ref<IActiveAbilityController> ability = m_abilities ? m_abilities->ActiveAbility() : nullptr;
  return ability ? speed + ability->GetBonus(speed) : speed;
}

float PlayerMoveController::AnglePenalty(float angle) const {
  if (angle < playerContainer->maxForwardAngle) return 1;
  return 1 -
         (angle < playerContainer->maxSideAngle ? playerContainer->moveSidePenalty : playerContainer->moveBackPenalty);
}

// How much faster clothes make the player. They do so only while the player is hurt enough.
float PlayerMoveController::SkinBonus() const {
  const PlayerHealth& health = m_player->Health();
  const float healthLeft = static_cast<float>(health.hp) / static_cast<float>(std::max(health.maxHp, 1));
  float bonus = 1;
  for (const Ref<ArmorAbility>& ability : m_speedBuffs) {
    if (ability->floatParameter2 >= healthLeft) bonus += ability->floatParameter1;
  }
  return bonus;
}

void PlayerMoveController::Steer(const Stride& stride) {
  // Lets the stick turn a slide or a dash a little to the side.
  const auto aside = [&](Vec3 way) {
    const Vec3 side = glm::cross(-Up, way);
    return 0.1f * glm::dot(stride.direction, side) * side;
  };
  const PlayerState state = m_state->CurrentState();
  if (m_player->IsStunned()) {
    m_motion.velocity = {0, m_motion.velocity.y, 0};
  } else if (state == Idle || state == Jumping) {
    m_motion.velocity = {stride.direction.x * stride.speed, m_motion.velocity.y, stride.direction.z * stride.speed};
    if (m_body->IsGrounded()) TryJump();
  } else if (state == Tackle) {
    m_motion.velocity = m_motion.tackleDirection * m_tackle->CurrentSpeed() +
                        aside(m_motion.tackleDirection) * m_tackle->CurrentRotationSpeed() * TunedSteps();
    m_motion.tackleDirection = Normalized(m_motion.velocity);
  } else if (state == Dash) {
    constexpr float DashFactor = 5;
    m_motion.velocity =
        m_motion.dashDirection * m_scene->PlayerPreset().speedRun * DashFactor + aside(m_motion.dashDirection);
  } else {
    return;  // something else moves the player, like a jump pad
  }
  Fall();
}

void PlayerMoveController::TryJump() {
  m_motion.velocity.y = 0;
  m_motion.jump.Land(Clock::Now());
  const float factor = SettingsModel::Instance().CurrentConfig().Jump;
  if (factor <= 0 || !m_input->GetJumping()) return;
  m_motion.velocity.y = m_motion.jump.TakeOff(jumpingSettings, factor, Clock::Now());
  if (const auto animation = m_player->AnimationSyncController()) animation->AnimateJump();
  Broadcaster::Raise(LocalPlayerJumped{true});
}

void PlayerMoveController::Fall() {
  const bool isHeld = m_body->IsGrounded();
  float fall = Physics::Gravity().y * Clock::FrameTime() * jumpingSettings.gravity *
               SettingsModel::Instance().CurrentConfig().Gravity;
  if (m_physicalState != PlayerPhysicalState::Fall && !isHeld) fall *= groundStateGravityMultipler;
  const bool isTackling = m_tackle && m_tackle->CurrentState() != TackleController::TackleState::None;
  m_motion.tackleFall = isTackling && !isHeld ? m_motion.tackleFall + TunedSteps() : 0;
  m_motion.velocity.y += fall * (1 + m_motion.tackleFall);
  if (m_motion.velocity.y < 0 && m_state->CurrentState() != Jumping)
    m_motion.velocity.y = std::min(m_motion.velocity.y, -minSpeedFall);

  const Blocked blocked = m_body->Move(m_motion.velocity * Clock::FrameTime());
  if (blocked == Blocked{.above = true}) m_motion.velocity.y = std::min(m_motion.velocity.y, 0.0f);
}

void PlayerMoveController::TellOthers(const Stride& stride) {
  const PlayerContainer& preset = *playerContainer;
  const PlayerState state = m_state->CurrentState();
  const bool isWalking = state == Idle || state == Jumping;
  const float straight = stride.input.y > 0 ? preset.animatorForwardSpeedMultipler : preset.animatorBackSpeedMultipler;
  const float share = !isWalking ? 0 : m_firstPerson->IsTargetFound() ? 0.5f : 1;
  m_targetSpeed = stride.input * Vec2(preset.animatorSideSpeedMultipler, straight) * share;

  const auto camera = Object().Find<IPlayerCameraController>();
  if (!camera || !m_transformView) return;
  m_transformView->VerticalLookAngle = std::clamp(preset.additionalAngleVertical - camera->LookAngle(),
                                                  preset.minAngleVertical, preset.maxAngleVertical);
}

void PlayerMoveController::SetState(PlayerPhysicalState state) {
  if (state == m_physicalState) return;
  m_physicalState = state;
  PlayerPhysicalStateChanged.Raise(state);
}

Vec3 PlayerMoveController::Ahead() const { return Level(m_cameraHolder->Forward()); }

Vec3 PlayerMoveController::LocalVelocity() const {
  if (!m_cameraHolder) return Vec3(0);
  const Vec3 seen = glm::inverse(m_cameraHolder->Rotation()) * Velocity();
  return {seen.x, Velocity().y, seen.z};
}

float PlayerMoveController::HeightOffset() const { return m_tackle ? m_tackle->CharacterHeightOffset() : 0; }

void PlayerMoveController::StartDash() { m_state->SetState(Dash); }

void PlayerMoveController::OnPlayerStateChanged(PlayerState state) {
  if (state != Dash || m_player->IsStunned()) return;
  const Vec3 way = Level(m_motion.velocity);
  m_motion.dashDirection = way == Vec3(0) ? Ahead() : way;
}

float PlayerMoveController::SprintShare() const { return m_firstPerson ? m_firstPerson->SprintShare() : 0; }

// Ends the slide if the player is sliding already.
void PlayerMoveController::TryStartTackle() {
  if (!m_tackle || m_player->IsStunned()) return;
  if (m_tackle->CurrentState() == TackleController::TackleState::Sliding) return void(m_tackle->InterruptTackle());
  const Vec3 way = Level(m_motion.velocity);
  if (SprintShare() == 1 && m_tackle->StartTackle()) m_motion.tackleDirection = way == Vec3(0) ? Ahead() : way;
}

void PlayerMoveController::TryAnimateHit() {
  const auto animation = m_player->AnimationSyncController();
  if (!animation) return;
  if (Clock::Now() >= m_nextMaxHit) {
    animation->AnimateMaxHit();
  } else if (m_hitVariant++ % 2) {
    animation->AnimateLeftHit();
  } else {
    animation->AnimateRightHit();
  }
  m_nextMaxHit = Clock::Now() + hitAnimationTimeout;
}

void PlayerMoveController::FakeDeath() {
  if (!PlayerInitialized()) return;
  Lie(true);
  m_locallyDead = true;
}

void PlayerMoveController::OnLocalPlayerDeathStateChanged(bool dead, bool forced) {
  m_player->OnPlayerControllerInitialized(By(this, [this, dead, forced] {
    if (m_player->IsControlable() && (m_isDead != dead || forced)) SetDead(dead);
  }));
}

void PlayerMoveController::SetDead(bool dead) {
  m_isDead = dead;
  if (dead) SetState(PlayerPhysicalState::Stand);  // else its steps would still be heard
  Lie(dead);
}

void PlayerMoveController::Lie(bool dead) {
  if (!dead) m_locallyDead = false;
  if (m_body) m_body->Enable(!dead);  // others walk and shoot over the dead
  if (const auto animation = m_player->AnimationSyncController()) animation->AnimateDeathRemote(dead);
}

void PlayerMoveController::ReadState(ByteReader& from) {
  const bool isDead = from.Get<bool>();
  // PlayerController has read its part of this state already. If it has ignored a death that is over, so does this.
  if (from.Ok() && PlayerInitialized() && isDead != m_isDead && isDead == m_player->IsDead()) SetDead(isDead);
}

void PlayerMoveController::ListCalls(Calls& calls) {
  calls.On<From::Controller, &PlayerMoveController::PlayerRespawnState>();
}

void PlayerMoveController::OnRespawn(IGamePlayerController&) {
  StartAt(Object().Position());
  m_player->View()->Call<&PlayerMoveController::PlayerRespawnState>(m_player->IsPlayer() ? To::Others : To::All);
}

// Runs on the other clients' copies of the player; for a bot, on the master's copy, too.
void PlayerMoveController::PlayerRespawnState() {
  CinderLog::LogWarning("Player respawn {0}", Object().name);
  if (m_player->IsPlayer() && m_transformView) m_transformView->AppearAtNextState();
  const Ref<PlayerModel> model = m_player->CurrentPlayerModel();
  if (model && model->CharacterController) model->CharacterController->Enable(true);
}

static const Registered<PlayerMoveController> registered;

}  // namespace game
