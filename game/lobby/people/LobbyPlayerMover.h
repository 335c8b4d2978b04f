#pragma once
#include "engine/animation/Animator.h"
#include "engine/net/NetObject.h"
#include "engine/physics/CharacterController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerComponent.h"

namespace game {

class PhotonTransformViewCustom;
struct ILobbyInputController;
struct LobbyPlayerContainer;

// Walks a character by its animations: this client's own where the stick says, others as their clients tell.
class LobbyPlayerMover final : public PlayerComponent, public IMoveSync, public NetState {
 public:
  Ref<Animator> MainAnimator() const { return Object().FindInChildren<Animator>(); }
  Vec3 Velocity() const { return m_body->Velocity(); }

  bool Grounded() const override { return m_body->IsGrounded(); }
  float TargetSpeedSide() const override { return m_targetSpeedSide; }
  void SetTargetSpeedSide(float speed) override { m_targetSpeedSide = speed; }
  float TargetSpeedStraight() const override { return m_targetSpeedStraight; }
  void SetTargetSpeedStraight(float speed) override { m_targetSpeedStraight = speed; }
  float HeightOffset() const override { return 0; }

  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

  Routine InitializationImpl() override;
  void OnCreate() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = LobbyPlayerMover;
    PlayerComponent::Fields(field);
    field(Names<&T::m_lobbyPlayerPreset, &T::m_obstacleRaycastOrigin>);
  }

 private:
  struct Gait {  // what animations and other clients are told
    float speedStraight = 0;
    float moveAngle = 0;  // -1..1: how sharply the character turns; smoothed
    bool hasInput = false;
    float angleRaw = 0;
  };
  void Walk();
  void Fall();
  void Turn(Vec3 way);
  float ObstacleHeight(Vec3 way) const;  // 0: the way is free
  void Follow();
  void Animate(float dampTime);

  Ref<LobbyPlayerContainer> m_lobbyPlayerPreset;
  Ref<SceneObject> m_obstacleRaycastOrigin;
  Ref<CharacterController> m_body;
  Ref<Animator> m_animator;
  Ref<PhotonTransformViewCustom> m_transformView;
  Ref<ILobbyInputController> m_input;

  Gait m_gait;
  float m_fallingSpeed = 0;
  float m_targetSpeedSide = 0, m_targetSpeedStraight = 0;
};

}  // namespace game
