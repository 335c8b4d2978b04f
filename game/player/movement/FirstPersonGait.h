#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerStateController.h"

namespace engine {
class Animator;
}

namespace game {

class PlayerMoveController;
class TackleController;
class UFPSCustomCharacterBehaviour;
class AnimationSyncController;
struct ICameraFOVController;
struct ITargetFinderController;
struct IPlayerWeaponController;
struct IWeaponController;
struct MoveAnimation;
struct Stride;

// What the local player sees of its own walking: hands, camera and field of view. PlayerMoveController adds it.
class FirstPersonGait final : public BaseGameObject {
 public:
  void Show(const Stride& stride);  // called in each frame, in a long one several times
  void Land(float fallTime);
  float SprintShare() const;

  Ref<IWeaponController> Weapon() const;  // the gun in the player's hands; null: there is none yet
  bool IsTargetFound() const;             // there is somebody whom the player could hit

  void OnCreate() override;

 private:
  using PlayerState = PlayerStateController::PlayerState;
  static constexpr double Never = std::numeric_limits<double>::infinity();
  enum class View : std::uint8_t { Usual, Run, Slide };

  void ShowRunning(const Stride& stride);
  void ShowTackle();
  void ShowStanding(const MoveAnimation& move);
  void UpdateRunFov(float magnitude);
  void ChangeFov(View to, float share, float seconds, bool isSmooth);
  float PaceAt(float speed) const;
  bool MayRun(const Stride& stride) const;
  bool IsAiming() const;
  void MoveCamera(float speedStraight, float dampTime);

  // Running is shown again `sprintDelay` seconds after the last call of this.
  void StopRunningAnimation();
  Routine AllowRunning();

  void OnDamage(const PlayerDamageEventData& damage);
  void OnStunnedChanged(bool stunned);
  void OnPlayerStateChanged(PlayerState state);
  void StartJumpPose(bool fromPad);
  void FinishJumpPose();

  Ref<IGamePlayerController> m_player;
  Ref<PlayerMoveController> m_mover;
  Ref<PlayerStateController> m_state;
  Ref<TackleController> m_tackle;
  Ref<AnimationSyncController> m_animation;
  Ref<IPlayerWeaponController> m_weapons;
  Ref<Animator> m_hands, m_camera;
  Ref<ICameraFOVController> m_fov;
  Ref<ITargetFinderController> m_targetFinder;
  std::vector<Ref<UFPSCustomCharacterBehaviour>> m_behaviours;

  double m_sprintStart = Never;
  RoutineHandle m_allowing;
  View m_view = View::Usual;  // which field of view is shown
  bool m_jumpOrFall = false;  // the pose of a jump or fall is shown
};

}  // namespace game
