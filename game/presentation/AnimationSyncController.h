#pragma once
#include <functional>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/net/Calls.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/IAnimationSyncController.h"

namespace game {

struct IGamePlayerController;
class IKAimController;

class AnimationSyncController final : public PlayerComponent, public IAnimationSyncController, public NetCalls {
 public:
  void SetAnimatorController(Ref<AnimatorController> ofWeapon) override;
  void AnimateSpeedLocal(const MoveAnimation& move) override;
  void AnimateMovement(float straight, float side) override;
  void AnimateTackle(bool on) override { SetBool("Sliding", on); }
  void AnimateMaxHit() override { SetTrigger("Hit"); }
  void AnimateRightHit() override { SetTrigger("HitRight"); }
  void AnimateLeftHit() override { SetTrigger("HitLeft"); }
  void AnimateDeathRemote(bool dead) override;
  void FinishJumpTPS() override;
  void AnimateUncoverLocal() override { SetTrigger("Uncover"); }
  void AnimateRemoveLocal() override { SetTrigger("Remove"); }
  void AnimateShooting() override;
  void SetAttackSpeed(float seconds) override;
  void StopGrenadeAttack() override;

  void AnimateReloading(int index, float seconds) override;
  void AnimateAim(bool on) override;
  void AnimateChangeWeaponRemote() override;
  void AnimateThrowingRevolver() override;
  void AnimateKnifeAttack() override;
  void AnimateGrenadeStart() override;
  void AnimateGrenadeAttack() override;
  void AnimateHeal() override;
  void AnimateDash(bool on) override;
  void AnimateJump() override;
  void AnimateJumpStart(bool fromPad) override;
  void AnimateJumpFinish() override;

  Routine InitializationImpl() override;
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

  // The aim bends head and chest; it has to let go of them while the arms do something else.
  void ReleaseAim();
  void TakeAim(float speed = 0.3f);

  Ref<Animator> m_handsAnimator, m_3rdPersonAnimator;
  Ref<AnimatorController> m_savedAnimatorController;  // given before there was an animator
  Ref<IKAimController> m_ikController;
  std::vector<Change> m_savedActions;  // wait for the character
  Vec3 m_lastPlace{0};
  float m_reloadSeconds = 0;  // that the reload whose state comes next should take; 0: none comes
  bool m_animateJumpStarted = false, m_animateJumpCanBeFinished = false;
};

}  // namespace game
