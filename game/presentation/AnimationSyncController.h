#pragma once
#include <functional>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/net/Calls.h"
#include "game/player/PlayerComponent.h"

namespace game {

struct IGamePlayerController;
class IKAimController;

// How a body moves. Speeds are parts of its full speed.
struct MoveAnimation {
  float straight = 0, side = 0;
  float magnitude = 0;        // how far the stick is pushed; 0 if that is too little to walk
  float rawMagnitude = 0;     // how far the stick is pushed, even if that is too little to walk
  float dampTime = 0.15f;     // seconds
  float speedMultiplier = 1;  // how fast hands and weapon swing
  bool hasMoveInput = false, sprint = false, slide = false;
};

// Animates all that a player does: for the local player the hands, weapon and held ability, for others their character.
// Calls that come before there is an animator take effect as soon as there is one.
class AnimationSyncController final : public PlayerComponent, public NetCalls {
 public:
  // These calls animate the player on this client only.
  void SetAnimatorController(Ref<AnimatorController> ofWeapon);  // null: changes nothing
  void AnimateSpeedLocal(const MoveAnimation& move);             // for the local player, in each frame
  void AnimateMovement(float straight, float side);              // for other players, in each frame
  void SetHasMoveInput(bool value);                              // only for the local player
  void AnimateTackle(bool on) { SetBool("Sliding", on); }
  void AnimateMaxHit() { Flinch("Hit"); }
  void AnimateRightHit() { Flinch("HitRight"); }
  void AnimateLeftHit() { Flinch("HitLeft"); }
  void AnimateDeathRemote(bool dead);
  void FinishJumpTPS();  // the character stands on the ground again
  // Lets head and chest follow the aim again. Does nothing while the arms are busy, and is called again after that.
  void TakeAim(float speed = 0.3f);
  void AnimateUncoverLocal() { SetTrigger("Uncover"); }
  void AnimateRemoveLocal() { SetTrigger("Remove"); }
  void AnimateStartAim() { SetTrigger("StartAim"); }  // raises the gun to the eye; AnimateEndAim lowers it
  void AnimateEndAim() { SetTrigger("EndAim"); }
  void AnimateShooting();  // the movement is visible already in this frame
  void SetAttackSpeed(float seconds);
  void StopGrenadeAttack();
  bool IsAboutToThrow() const { return m_isAboutToThrow; }  // true until the hand lets go
  // Values that the clips of the local player's hands set; 0 for other players.
  float GetHandsAnimatorFloat(std::string_view name) const;
  Vec3 GetSpawnAnimationCurve() const;

  // For the local player these also tell the other clients, by a call of the same name.
  void AnimateReloading(int index, float seconds);  // tells the others by "AnimateReloadingRPC", with the clip's speed
  void AnimateSpawn();
  void AnimateAim(bool on);
  void AnimateChangeWeaponRemote();
  void AnimateThrowingRevolver();
  void AnimateKnifeAttack();
  void AnimateGrenadeStart();
  void AnimateGrenadeAttack();
  void AnimateHeal();
  void AnimateDash(bool on);
  void AnimateJump();
  void AnimateJumpStart(bool fromPad);
  void AnimateJumpFinish();

  Event<const StateInfo&> StateEntered, StateExited;  // of the local player's hands, or another player's character
  Event<> HealEntered, GrenadeEntered, GrenadeExited, KnifeEntered, KnifeExited, JumpingExited;

  void OnPlayerInitialized() override;
  void ListCalls(Calls& calls) override;

 private:
  using Change = std::function<void(Animator&)>;

  bool IsOwn() const { return Controller()->IsCurrentPlayer(); }
  IGamePlayerController& Player() const;
  // Tells the other clients, if this is the local player. False: it is somebody else.
  template <auto Method, class... A> bool Tell(const A&... arguments);

  // What starts a motion of the arms. On the local player's hands it is the trigger `own`; on other players' characters
  // the trigger `others`, with the flag `othersFlag`.
  struct ArmMotion {
    const char *own = nullptr, *others = nullptr, *othersFlag = nullptr;  // null: nothing to set
  };
  template <auto Method> void Play(const ArmMotion& motion);

  void SetTrigger(std::string name);
  void SetBool(std::string name, bool value);
  void SetFloat(std::string name, float value);
  void ChangeSeen(Change change);  // the local player's hands, weapon and held ability, or another player's character
  void ChangeCharacter(Change change);
  std::vector<Ref<Animator>> OwnAnimators() const;

  void Listen(Animator& to);
  void OnStateEntered(const StateInfo& state);
  void OnStateExited(const StateInfo& state);
  void FitReload(const StateInfo& state);
  void AnimateReloadingRPC(float speed);
  bool IsLoading() const;

  void ReleaseAim();
  void Flinch(std::string how);

  Ref<Animator> m_handsAnimator, m_3rdPersonAnimator;
  Ref<AnimatorController> m_savedAnimatorController;  // given before there was an animator
  Ref<IKAimController> m_ikController;
  std::vector<Change> m_savedActions;  // changes that wait for the character's animator
  Vec3 m_lastPlace{0};
  float m_reloadSeconds = 0;  // how long the reload that is about to begin takes; 0: none is about to begin
  bool m_animateJumpStarted = false, m_animateJumpCanBeFinished = false;
  bool m_isAboutToThrow = false;  // the hand still holds what it will throw
};

}  // namespace game
