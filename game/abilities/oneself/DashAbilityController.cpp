#include "engine/physics/CharacterController.h"
#include "engine/render/ParticleSystem.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/input/cameras/ICameraFOVController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerStateController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/presentation/PlayerEffectModel.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

// The effect of a dash. A dash to the side has other particles.
class DashAbilityEffectModel final : public PlayerEffectModel {
 public:
  void PlayLeft() { PlaySide(m_leftEffect); }
  void PlayRight() { PlaySide(m_rightEffect); }

  void Stop() override {
    PlayerEffectModel::Stop();
    for (const Ref<ParticleSystem>& effect : {m_leftEffect, m_rightEffect}) {
      if (effect) effect->Stop();
    }
  }

  static void Fields(auto&& field) {
    using T = DashAbilityEffectModel;
    PlayerEffectModel::Fields(field);
    field(Names<&T::m_leftEffect, &T::m_rightEffect>);
  }

 private:
  void PlaySide(Ref<ParticleSystem> effect) {
    ResetPosition();
    if (effect) effect->Play();
  }

  Ref<ParticleSystem> m_leftEffect, m_rightEffect;
};

// Throws the player ahead, until the player has gone far enough, runs into something, lands or is stunned.
class DashAbilityController final : public ActiveAbilityController {
 public:
  void Init(IGamePlayerController& owner) override {
    ActiveAbilityController::Init(owner);
    owner.PlayerMoveController()->Stepped += {this, &DashAbilityController::Follow};
    owner.LocalPlayerBecomesDead += {this, [this](const PlayerDeathEventData&) { Finish(); }};
  }
  void OnTrigger(TriggerMark mark) override {
    if (mark == TriggerMark::DashUse) MakeSound("Use");
  }

 private:
  const DashAbilityContainer& Dash() const { return PresetAs<DashAbilityContainer>(); }

  bool StartApply() override {
    if (Owner().StateController()->CurrentState() != Idle || !ActiveAbilityController::StartApply()) return false;
    m_run = {.isOn = true, .start = Owner().Object().Position()};
    Object().SetActive(true);
    Owner().PlayerMoveController()->StartDash();
    if (const auto animation = Owner().AnimationSyncController()) animation->AnimateDash(true);
    ShowEffect();
    Trigger(TriggerMark::DashUse);
    return true;
  }

  void ShowEffect() const {
    const auto effects = Owner().PlayerEffectController();
    if (!effects) return;
    effects->ShowEffect(EffectType::Dash, EffectShowMode::Others);
    auto* effect = dynamic_cast<DashAbilityEffectModel*>(effects->GetEffect(EffectType::Dash).Get());
    if (!effect) return;
    const auto scene = FindController<IBattleSceneController>();
    const Vec3 way = ProjectOnPlane(Owner().PlayerMoveController()->MoveDirection(), {0, 1, 0});
    const float side = glm::dot(way, CameraTransform().Right()) / scene->PlayerPreset().speedRun;
    if (std::abs(side) < Dash().dashSideEffectThreshold) {
      effect->Play();
    } else {
      side > 0 ? effect->PlayRight() : effect->PlayLeft();
    }
    effect->Object().SetLocalScale(Vec3(Dash().effectScale));
    effect->Object().SetRotation(LookRotation(way == Vec3(0) ? CameraTransform().Forward() : way));
  }

  void Follow() {
    if (!m_run.isOn) return;
    const Blocked blocked = Owner().Object().Find<CharacterController>()->LastMove();
    m_run.hasLeftGround |= !blocked.below;
    const float way = glm::distance(Owner().Object().Position(), m_run.start) / Dash().distance;
    SetFov(Dash().fovCurve.At(way * way) * Dash().additionalFov);
    const bool isHeld = Owner().IsDead() || Owner().IsStunned();
    if (isHeld || way >= 1 || blocked.sides || (blocked.below && m_run.hasLeftGround)) Finish();
  }

  void Finish() {
    if (!m_run.isOn) return;
    m_run = {};
    Object().SetActive(false);
    SetFov(0);
    if (const auto animation = Owner().AnimationSyncController()) animation->AnimateDash(false);
    if (const auto effects = Owner().PlayerEffectController()) effects->StopEffect(EffectType::Dash);
    // Leaves other states alone: a player who died on the way must stay dead, and one on a jump pad must fly on.
    const Ref<PlayerStateController> state = Owner().StateController();
    if (state->CurrentState() == PlayerStateController::PlayerState::Dash) state->SetState(Idle);
    EndApplyHandler();
  }

  void SetFov(float degrees) const {
    if (const auto fov = Owner().Object().Find<ICameraFOVController>()) fov->SetAdditiveFOV(degrees);
  }

  struct Run {
    bool isOn = false;
    Vec3 start{0};
    bool hasLeftGround = false;
  };
  Run m_run;
};

const Registered<DashAbilityController> registered;
const Registered<DashAbilityEffectModel> effect;

}  // namespace
}  // namespace game
