#pragma once
#include <functional>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/net/Calls.h"
#include "game/player/PlayerComponent.h"

namespace game {

struct IGamePlayerController;
class IKAimController;

// The way in which a body moves. Speeds are shares of the full one.
struct MoveAnimation {
  float straight = 0, side = 0;
  float magnitude = 0;        // how far the stick is pushed; 0 if that is too little to walk
  float rawMagnitude = 0;     // the same, however little
  float dampTime = 0.15f;     // seconds
  float speedMultiplier = 1;  // of the weapon
  bool hasMoveInput = false, sprint = false;
};

// Plays all that a player does: on the local player's own copy with hands, weapon and held ability, on all others with
// the character. What comes before there is an animator waits for it.
class AnimationSyncController final : public PlayerComponent, public NetCalls {
 public:
  // Here only.
  void SetAnimatorController(Ref<AnimatorController> ofWeapon);  // none: stays as it is
  void AnimateSpeedLocal(const MoveAnimation& move);             // each frame
  void AnimateMovement(float straight, float side);              // the same for the copies of others
  void SetHasMoveInput(bool value);                              // of the local player
  void AnimateTackle(bool on) { SetBool("Sliding", on); }
  void AnimateMaxHit() { Flinch("Hit"); }
  void AnimateRightHit() { Flinch("HitRight"); }
  void AnimateLeftHit() { Flinch("HitLeft"); }
  void AnimateDeathRemote(bool dead);
  void FinishJumpTPS();  // once it stands again
  // Head and chest follow the aim, unless the arms do something else: what ends that calls it, too.
  void TakeAim(float speed = 0.3f);
  void AnimateUncoverLocal() { SetTrigger("Uncover"); }
  void AnimateRemoveLocal() { SetTrigger("Remove"); }
  void AnimateStartAim() { SetTrigger("StartAim"); }  // the way into the sight, and out of it
  void AnimateEndAim() { SetTrigger("EndAim"); }
  void AnimateShooting();  // seen within this frame
  void SetAttackSpeed(float seconds);
  void StopGrenadeAttack();
  // What the clips of one's own hands say; of others: 0.
  float GetHandsAnimatorFloat(std::string_view name) const;
  Vec3 GetSpawnAnimationCurve() const;

  // On the copy that decides, which tells the others by a call of the same name; only the controller may send it.
  void AnimateReloading(int index, float seconds);  // by "AnimateReloadingRPC", with the speed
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

  Event<const StateInfo&> StateEntered, StateExited;  // of the hands, or of others' characters
  Event<> GrenadeEntered, GrenadeExited, KnifeEntered, KnifeExited, JumpingExited;

  void OnPlayerInitialized() override;
  void ListCalls(Calls& calls) override;

 private:
  using Change = std::function<void(Animator&)>;

  bool IsOwn() const { return Controller()->IsCurrentPlayer(); }
  IGamePlayerController& Player() const;
  // To the copies that others have, if this is the local player's own; false: it is somebody else's.
  template <auto Method, class... A> bool Tell(const A&... arguments);

  // What the arms do besides holding a gun, by their trigger: one's own hands, and others' characters.
  struct ArmMotion {
    const char *own = nullptr, *others = nullptr, *othersFlag = nullptr;  // none: nothing
  };
  template <auto Method> void Play(const ArmMotion& motion);

  void SetTrigger(std::string name);
  void SetBool(std::string name, bool value);
  void SetFloat(std::string name, float value);
  void ChangeSeen(Change change);  // hands, weapon and held ability of the local player, the character of others
  void ChangeCharacter(Change change);
  std::vector<Ref<Animator>> OwnAnimators() const;

  void Listen(Animator& to);
  void OnStateEntered(const StateInfo& state);
  void OnStateExited(const StateInfo& state);
  void FitReload(const StateInfo& state);
  void AnimateReloadingRPC(float speed);

  void ReleaseAim();
  void Flinch(std::string how);

  Ref<Animator> m_handsAnimator, m_3rdPersonAnimator;
  Ref<AnimatorController> m_savedAnimatorController;  // given before there was an animator
  Ref<IKAimController> m_ikController;
  std::vector<Change> m_savedActions;  // wait for the character
  Vec3 m_lastPlace{0};
  float m_reloadSeconds = 0;  // that the next reload's clip is to take; 0: none is awaited
  bool m_animateJumpStarted = false, m_animateJumpCanBeFinished = false;
  bool m_isAboutToThrow = false;  // holds it until the word to let go
};

}  // namespace game
