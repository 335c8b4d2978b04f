#include "game/presentation/AnimationSyncController.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/IKAimController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

constexpr int Arms = 1;  // the layer of a character's animator that moves the arms

// How fast the walking clip has to play, so that the feet don't slide at `speed`. `steps`: the animator's values
// "SpeedSide" and "SpeedStraight", which choose how the clip walks.
float Pace(float speed, Vec2 steps) {
  constexpr float Whole = 0.35f;          // from this length of `steps` on, the clip walks at its full speed
  constexpr float Forward = 5, Else = 4;  // full speeds of the clip in metres a second
  constexpr float Slowest = 0.4f, Fastest = 1.6f;
  const float length = glm::length(steps);
  if (length < 0.1f) return 1;
  const float ofClip = Lerp(Else, Forward, steps.y / length) * std::min(length / Whole, 1.0f);
  return std::clamp(speed / ofClip, Slowest, Fastest);
}

// In these states the clip plays as fast as the weapon reloads.
bool IsReload(const StateInfo& state) {
  static const int names[] = {NameHash("Reloading0"), NameHash("Reloading1"), NameHash("Reloading2"),
                              NameHash("Reloading3")};
  return std::ranges::find(names, state.nameHash) != std::end(names);
}

// Finds a component that each character's template should have.
template <class T> Ref<T> FindOn(const Animator& character, const SceneObject& player) {
  const Ref<T> found = character.Object().Find<T>();
  if (!found) CinderLog::LogError("Unable to get {0} on {1}", NameOf<T>(), player.name);
  return found;
}

bool Is(const StateInfo& state, std::string_view name) { return state.nameHash == NameHash(name); }

// In these states the arms can't point a gun.
bool KeepsArmsBusy(const StateInfo& state) {
  constexpr std::string_view names[] = {"Reload", "Revolver_throw_anim", "Change_weapons_Down", "Attack", "Ready",
                                        "Throw"};
  return IsReload(state) || std::ranges::any_of(names, [&](std::string_view name) { return Is(state, name); });
}

}  // namespace

IGamePlayerController& AnimationSyncController::Player() const {
  return dynamic_cast<IGamePlayerController&>(*Controller());
}

void AnimationSyncController::OnPlayerInitialized() {
  const Ref<CharacterInfoModel> character = Player().CharacterInfo();
  m_3rdPersonAnimator = character->characterAnimator;
  m_ikController = character->iKAimController;
  if (IsOwn()) m_handsAnimator = Player().CameraInfo()->fpvRootCameraAnimator;
  SetAnimatorController(std::exchange(m_savedAnimatorController, nullptr));
  Listen(IsOwn() ? *m_handsAnimator : *m_3rdPersonAnimator);
  for (const Change& change : std::exchange(m_savedActions, {})) ChangeCharacter(change);
}

void AnimationSyncController::Listen(Animator& to) {
  if (const Ref<AnimatorStateEvent> states = to.Object().Find<AnimatorStateEvent>()) {
    states->StateEntered += {this, &AnimationSyncController::OnStateEntered};
    states->StateExited += {this, &AnimationSyncController::OnStateExited};
  }
  if (IsOwn()) return;
  if (const auto grenade = FindOn<GrenadeAnimatorBehaviour>(to, Object())) {
    grenade->StateExited += By(this, [this] {
      if (m_isAboutToThrow) return AnimateGrenadeStart();  // another motion has cut in: the hand still holds a grenade
      StopGrenadeAttack();
      GrenadeExited.Raise();
    });
  }
  if (const auto knife = FindOn<KnifeAnimatorBehaviour>(to, Object())) {
    knife->StateExited += By(this, [this] {
      TakeAim();
      KnifeExited.Raise();
    });
  }
  if (const auto jumping = FindOn<JumpingAnimatorBehaviour>(to, Object()))
    jumping->StateExited += By(this, [this] {
      TakeAim();
      JumpingExited.Raise();
    });
}

void AnimationSyncController::OnStateEntered(const StateInfo& state) {
  FitReload(state);
  if (Is(state, "Change_weapons_Up")) {
    SetBool("ChangeWeapon", false);
    TakeAim();
  } else if (Is(state, "Medic_anim")) {
    SetBool("Heal", false);
    TakeAim();
  }
  StateEntered.Raise(state);
}

void AnimationSyncController::OnStateExited(const StateInfo& state) {
  if (!IsOwn() && KeepsArmsBusy(state)) TakeAim();
  StateExited.Raise(state);
}

// --- Which animators are told what

std::vector<Ref<Animator>> AnimationSyncController::OwnAnimators() const {
  std::vector<Ref<Animator>> all;
  const Ref<IPlayerWeaponController> weapons = Player().PlayerWeaponController();
  const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
  if (weapon) all.push_back(weapon->Object().Find<Animator>());
  all.push_back(m_handsAnimator);
  const Ref<IPlayerAbilityController> abilities = Player().PlayerAbilityController();
  const Ref<IActiveAbilityController> ability = abilities ? abilities->ActiveAbility() : nullptr;
  if (ability) all.push_back(ability->Object().Find<Animator>());
  std::erase_if(all, [](const Ref<Animator>& animator) { return !animator || !animator->IsActiveAndEnabled(); });
  return all;
}

void AnimationSyncController::ChangeCharacter(Change change) {
  if (!m_3rdPersonAnimator) return m_savedActions.push_back(std::move(change));
  if (m_3rdPersonAnimator->IsActiveAndEnabled()) change(*m_3rdPersonAnimator);
}

void AnimationSyncController::ChangeSeen(Change change) {
  if (!IsOwn()) return ChangeCharacter(std::move(change));
  for (const Ref<Animator>& animator : OwnAnimators()) change(*animator);
}

void AnimationSyncController::SetTrigger(std::string name) {
  const Change change = [name = std::move(name)](Animator& animator) { animator.SetTrigger(name); };
  ChangeSeen(change);
  if (IsOwn()) ChangeCharacter(change);  // the local player's character is hidden, but its ragdoll takes the pose
}

void AnimationSyncController::SetBool(std::string name, bool value) {
  ChangeSeen([name = std::move(name), value](Animator& animator) { animator.SetBool(name, value); });
}

void AnimationSyncController::SetFloat(std::string name, float value) {
  ChangeSeen([name = std::move(name), value](Animator& animator) { animator.SetFloat(name, value); });
}

void AnimationSyncController::SetAnimatorController(Ref<AnimatorController> ofWeapon) {
  if (!ofWeapon) return;
  const Ref<Animator> animator = IsOwn() ? m_handsAnimator : m_3rdPersonAnimator;
  if (!animator) {
    m_savedAnimatorController = ofWeapon;
  } else if (animator->Controller() != ofWeapon) {
    animator->SetController(ofWeapon);
  }
}

template <auto Method, class... A> bool AnimationSyncController::Tell(const A&... arguments) {
  if (!IsOwn()) return false;
  Controller()->View()->Call<Method>(To::Others, arguments...);
  return true;
}

void AnimationSyncController::ReleaseAim() {
  if (m_ikController) m_ikController->SetWeightSmooth(0, true, 4);
}

void AnimationSyncController::TakeAim(float speed) {
  if (m_ikController && !KeepsArmsBusy(m_3rdPersonAnimator->State(Arms)))
    m_ikController->SetWeightSmooth(1, true, speed);
}

// --- Shown on this client only

void AnimationSyncController::AnimateSpeedLocal(const MoveAnimation& move) {
  ChangeSeen([move](Animator& animator) {
    const auto damped = [&](std::string_view name, float value) {
      animator.SetFloat(name, value, move.dampTime, Clock::FrameTime());
    };
    damped("SpeedStraight", move.straight);
    damped("SpeedSide", move.side);
    damped("MoveMagnitude", move.magnitude);
    damped("RawMagnitude", move.rawMagnitude);
    animator.SetBool("HasMoveInput", move.hasMoveInput);
    animator.SetBool("Sprint", move.sprint);
    animator.SetBool("Sliding", move.slide);
    animator.SetFloat("SpeedMultiplier", move.speedMultiplier);
  });
}

void AnimationSyncController::AnimateMovement(float straight, float side) {
  constexpr float DampTime = 0.15f;
  const Vec3 now = Object().Position(), way = now - std::exchange(m_lastPlace, now);
  const float speed = glm::length(Vec2(way.x, way.z)) / std::max(Clock::FrameTime(), 0.001f);
  ChangeSeen([=](Animator& animator) {
    animator.SetFloat("SpeedStraight", straight, DampTime, Clock::FrameTime());
    animator.SetFloat("SpeedSide", side, DampTime, Clock::FrameTime());
    const Vec2 steps(animator.GetFloat("SpeedSide"), animator.GetFloat("SpeedStraight"));
    animator.SetFloat("SpeedMultiplier", Pace(speed, steps), DampTime, Clock::FrameTime());
  });
}

void AnimationSyncController::AnimateDeathRemote(bool dead) {
  m_isAboutToThrow = false;
  if (dead) {
    SetTrigger("DieRemote");
    return ReleaseAim();
  }
  if (m_3rdPersonAnimator) m_3rdPersonAnimator->Rebind();
  TakeAim(1);
  SetTrigger("Spawn");  // each client does so by itself: on bad lines a call would come long after the player has risen
}

// Whoever is throwing doesn't flinch: that would end the throw on this client, and the grenade would come from the gun.
// Nor does whoever is loading: the gun would seem ready to fire.
void AnimationSyncController::Flinch(std::string how) {
  const StateInfo arms = m_3rdPersonAnimator ? m_3rdPersonAnimator->State(Arms) : StateInfo();
  if (!m_isAboutToThrow && !Is(arms, "Throw") && !IsLoading()) SetTrigger(std::move(how));
}

void AnimationSyncController::SetHasMoveInput(bool value) {
  if (IsOwn()) SetBool("HasMoveInput", value);
}

float AnimationSyncController::GetHandsAnimatorFloat(std::string_view name) const {
  return m_handsAnimator ? m_handsAnimator->GetFloat(name) : 0;
}

Vec3 AnimationSyncController::GetSpawnAnimationCurve() const {
  return {GetHandsAnimatorFloat("SpawnCurveX"), GetHandsAnimatorFloat("SpawnCurveY"),
          GetHandsAnimatorFloat("SpawnCurveZ")};
}

void AnimationSyncController::AnimateShooting() {
  SetTrigger("IsShoot");
  if (IsOwn()) ChangeSeen([](Animator& animator) { animator.Evaluate(0); });
}

void AnimationSyncController::SetAttackSpeed(float seconds) {
  SetFloat("SpeedAttack", seconds);
  SetFloat("SpeedAttackAim", seconds);
}

void AnimationSyncController::StopGrenadeAttack() {
  SetBool("IsGrenadeAttack", false);
  if (!IsOwn()) TakeAim();
}

// --- Reloading takes as long as the weapon says, whatever the length of the clip

void AnimationSyncController::AnimateReloading(int index, float seconds) {
  ChangeSeen([index](Animator& animator) { animator.SetInt("ReloadingIndex", index); });
  SetTrigger("Reloading");
  SetFloat("SpeedReload", 1);
  m_reloadSeconds = seconds;
}

void AnimationSyncController::FitReload(const StateInfo& state) {
  const float seconds = std::exchange(m_reloadSeconds, 0.0f);
  if (!(seconds > 0)) return;
  const float speed = IsReload(state) ? state.length / seconds : 1;
  SetFloat("SpeedReload", speed);
  if (Controller()->IsControlable())
    Controller()->View()->Call<&AnimationSyncController::AnimateReloadingRPC>(To::Others, speed);
}

bool AnimationSyncController::IsLoading() const {
  return m_reloadSeconds > 0 || (m_3rdPersonAnimator && IsReload(m_3rdPersonAnimator->State(Arms)));
}

// `speed` fits the clip of the sender's hands, not that of the body. "ReloadRPC", which comes before, knows the time.
void AnimationSyncController::AnimateReloadingRPC(float speed) {
  ReleaseAim();
  if (IsLoading()) return;
  SetTrigger("Reloading");
  SetFloat("SpeedReload", speed > 0 ? speed : 1);
}

// --- Shown on all clients: each function also runs on the other clients' copies

void AnimationSyncController::ListCalls(Calls& calls) {
  using T = AnimationSyncController;
  calls.On<From::Controller, &T::AnimateReloadingRPC, &T::AnimateSpawn, &T::AnimateAim, &T::AnimateChangeWeaponRemote,
           &T::AnimateThrowingRevolver, &T::AnimateKnifeAttack, &T::AnimateGrenadeStart, &T::AnimateGrenadeAttack,
           &T::AnimateHeal, &T::AnimateDash, &T::AnimateJump, &T::AnimateJumpStart, &T::AnimateJumpFinish>();
}

void AnimationSyncController::AnimateSpawn() {
  SetTrigger("Spawn");
  Tell<&AnimationSyncController::AnimateSpawn>();
}

void AnimationSyncController::AnimateAim(bool on) {
  SetBool("IsAim", on);
  Tell<&AnimationSyncController::AnimateAim>(on);
}

void AnimationSyncController::AnimateDash(bool on) {
  SetBool("Dash", on);
  Tell<&AnimationSyncController::AnimateDash>(on);
}

void AnimationSyncController::AnimateGrenadeAttack() {
  m_isAboutToThrow = false;
  SetBool("IsGrenadeAttack", true);
  Tell<&AnimationSyncController::AnimateGrenadeAttack>();
}

template <auto Method> void AnimationSyncController::Play(const ArmMotion& motion) {
  if (Tell<Method>()) {
    if (motion.own) SetTrigger(motion.own);
    return;
  }
  if (motion.othersFlag) SetBool(motion.othersFlag, true);
  SetTrigger(motion.others);
  ReleaseAim();
}

void AnimationSyncController::AnimateChangeWeaponRemote() {
  Play<&AnimationSyncController::AnimateChangeWeaponRemote>({.others = "Remove", .othersFlag = "ChangeWeapon"});
}

void AnimationSyncController::AnimateThrowingRevolver() {
  Play<&AnimationSyncController::AnimateThrowingRevolver>({.own = "Remove", .others = "ThrowRevolver"});
}

void AnimationSyncController::AnimateKnifeAttack() {
  Play<&AnimationSyncController::AnimateKnifeAttack>({.own = "KnifeAttack", .others = "KnifeAttack"});
  KnifeEntered.Raise();
}

void AnimationSyncController::AnimateGrenadeStart() {
  m_isAboutToThrow = true;
  SetBool("IsGrenadeAttack", false);  // still set if something else has ended the last throw
  Play<&AnimationSyncController::AnimateGrenadeStart>({.own = "StartGrenadeAttack", .others = "StartGrenadeAttack"});
  GrenadeEntered.Raise();
}

void AnimationSyncController::AnimateHeal() {
  Play<&AnimationSyncController::AnimateHeal>({.own = "Heal", .others = "Remove", .othersFlag = "Heal"});
  const Ref<CharacterInfoModel> character = IsOwn() ? nullptr : Player().CharacterInfo();
  if (character) character->healingObject->SetActive(true);
  HealEntered.Raise();
}

void AnimationSyncController::AnimateJump() { Play<&AnimationSyncController::AnimateJump>({.others = "Jump"}); }

void AnimationSyncController::AnimateJumpStart(bool fromPad) {
  SetBool("Falling", true);
  if (Tell<&AnimationSyncController::AnimateJumpStart>(fromPad)) return;
  if (fromPad) SetTrigger("JumpPadStart");
  SetTrigger("JumpStart");
  m_animateJumpStarted = true;
}

void AnimationSyncController::AnimateJumpFinish() {
  if (Tell<&AnimationSyncController::AnimateJumpFinish>()) return SetBool("Falling", false);
  if (std::exchange(m_animateJumpStarted, false)) m_animateJumpCanBeFinished = true;
}

void AnimationSyncController::FinishJumpTPS() {
  if (!std::exchange(m_animateJumpCanBeFinished, false)) return;
  SetTrigger("JumpFinish");
  SetBool("Falling", false);
}

static const Registered<AnimationSyncController> registered;

}  // namespace game
