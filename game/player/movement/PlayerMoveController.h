#pragma once
#include "engine/net/NetObject.h"
#include "engine/physics/CharacterController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerComponent.h"
#include "game/player/PlayerStateController.h"
#include "game/player/movement/JumpStrength.h"
#include "game/player/movement/MoveInput.h"

namespace game {

class FirstPersonGait;
class PhotonTransformViewCustom;
class TackleController;
class ThirdPersonGait;
struct ArmorAbility;
struct IBattleSceneController;
struct IGamePlayerController;
struct IInputController;
struct IPlayerAbilityController;

// How the controls move the player in a frame, or in a part of a long one.
struct Stride {
  Vec2 stick{0};      // as the player holds it
  Vec2 input{0};      // the stick, smoothed by MoveInput
  float speed = 0;    // metres a second
  Vec3 direction{0};  // horizontal; zero: the player wants to go nowhere
};

// Moves the local player where its controls say, and shows on every copy how a player moves, is hit and falls. Bots
// have one, too, but their BotMoveController moves them.
class PlayerMoveController final : public PlayerComponent,
                                   public MoveSettings,
                                   public IPlayerMoveController,
                                   public IMoveSync,
                                   public NetState,
                                   public NetCalls {
 public:
  using Needs = Beside<CharacterController>;

  bool InSprint() const { return m_inSprint; }

  PlayerPhysicalState StatePlayerPhysical() const override { return m_physicalState; }
  Vec3 Velocity() const override { return m_body->Velocity(); }
  Vec3 LocalVelocity() const override;
  Vec3 TransformVelocity() const override { return m_way; }
  Vec3 MoveDirection() const override { return m_motion.velocity; }
  float SprintShare() const override;
  bool LocallyDead() const override { return m_locallyDead; }
  void StartDash() override;
  void TryAnimateHit() override;
  void FakeDeath() override;
  void OnLocalPlayerDeathStateChanged(bool dead, bool forced) override;

  bool Grounded() const override { return m_grounded; }
  float TargetSpeedSide() const override { return m_targetSpeed.x; }
  void SetTargetSpeedSide(float speed) override { m_targetSpeed.x = speed; }
  float TargetSpeedStraight() const override { return m_targetSpeed.y; }
  void SetTargetSpeedStraight(float speed) override { m_targetSpeed.y = speed; }
  float HeightOffset() const override;

  void WriteState(ByteWriter& to) override { to.Put(m_isDead); }
  void ReadState(ByteReader& from) override;
  void ListCalls(Calls& calls) override;

  // Called from the developers' console.
  void SpawnStartMovement();  // moves the player by `spawnPointOffset`
  void ResetMovements() { m_motion.velocity = Vec3(0); }
  void ResetSprint() { EndSprint.Raise(); }
  void SetJumpSettings(const JumpingSettings& settings) { jumpingSettings = settings; }

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void OnCreate() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = PlayerMoveController;
    PlayerComponent::Fields(field);
    MoveSettings::Fields(field);
    field(Names<&T::SpawnStartMovement, &T::ResetMovements, &T::ResetSprint>);
  }

 private:
  using PlayerState = PlayerStateController::PlayerState;

  void SetUpLocal();
  void StartAt(Vec3 position);
  void UpdateSpeedBuffs();
  void Measure();
  bool IsOnGround() const;

  // Called for the local player in each frame, in a long one several times: see InSteps.
  void TakeStep();
  void Walk();
  void ReturnIntoMap();
  void CountAir();
  Stride TakeStride();
  float SpeedFor(float tilt, float stick);
  float AnglePenalty(float angle) const;
  float SkinBonus() const;
  void Steer(const Stride& stride);
  void Fall();
  void TryJump();
  void TellOthers(const Stride& stride);

  void SetState(PlayerPhysicalState state);
  void OnPlayerStateChanged(PlayerState state);
  void TryStartTackle();
  void OnRespawn(IGamePlayerController&);
  void PlayerRespawnState();
  void SetDead(bool dead);
  void Lie(bool dead);
  Vec3 Ahead() const;  // the horizontal direction in which the player looks

  Ref<IGamePlayerController> m_player;
  Ref<IBattleSceneController> m_scene;
  Ref<IInputController> m_input;
  Ref<CharacterController> m_body;
  Ref<PlayerStateController> m_state;
  Ref<TackleController> m_tackle;
  Ref<PhotonTransformViewCustom> m_transformView;
  Ref<IPlayerAbilityController> m_abilities;
  std::vector<Ref<ArmorAbility>> m_speedBuffs;  // from what the player wears
  Ref<SceneObject> m_cameraHolder;
  Ref<FirstPersonGait> m_firstPerson;  // only for the local player
  Ref<ThirdPersonGait> m_thirdPerson;  // only for other people

  struct Motion {  // begins anew with each life; speeds in metres a second
    MoveInput input;
    JumpStrength jump;
    Vec3 velocity{0};
    float speed = 0;
    float airTime = 0;   // seconds
    float fallTime = 0;  // seconds in which the player went down
    Vec3 tackleDirection{0}, dashDirection{0};
    float tackleFall = 0;  // grows while a sliding player falls, and makes the fall faster
  };
  Motion m_motion;
  PlayerPhysicalState m_physicalState = PlayerPhysicalState::Stand;
  bool m_grounded = false, m_inSprint = false;
  Vec3 m_way{0}, m_lastPosition{0}, m_lastGroundedPosition{0};
  Vec2 m_targetSpeed{0};  // to the side; straight ahead

  bool m_isDead = false, m_locallyDead = false;
  double m_nextMaxHit = 0;
  int m_hitVariant = 0;
};

}  // namespace game
