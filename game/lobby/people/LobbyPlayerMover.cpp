#include "game/lobby/people/LobbyPlayerMover.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/data/players/LobbyContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/lobby/ILobbyInputController.h"
#include "game/lobby/camera/LobbyCameraController.h"
#include "game/presentation/IKAimController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {

void LobbyPlayerMover::OnCreate() {
  PlayerComponent::OnCreate();
  m_body = Object().Find<CharacterController>();
  m_transformView = Object().Find<PhotonTransformViewCustom>();
}

Routine LobbyPlayerMover::InitializationImpl() {
  co_await until([this] { return bool(MainAnimator()); });
  m_animator = MainAnimator();
  m_animator->rootMotion = true;
}

void LobbyPlayerMover::OnFrame() {
  if (!PlayerInitialized()) return;
  Controller()->IsCurrentPlayer() ? Walk() : Follow();
}

void LobbyPlayerMover::Walk() {
  const Vec2 look = Controller()->IKAimController()->LookDirection();
  m_transformView->HorizontalHeadAngle = look.x;
  m_transformView->VerticalLookAngle = look.y;

  if (!m_input) m_input = FindController<ILobbyInputController>();
  const Vec2 stick = m_input ? m_input->GetMoveAccel() : Vec2(0);
  const Vec3 way = LobbyCameraController::Current()->ZeroOffsetRotation() * Vec3(stick.x, 0, stick.y);
  const float obstacle = ObstacleHeight(way);
  m_gait.hasInput = stick != Vec2(0) && obstacle == 0;
  const float wanted = m_gait.hasInput ? std::abs(m_lobbyPlayerPreset->playerSpeedModifer.At(glm::length(stick))) : 0;
  m_gait.speedStraight = MoveTowards(m_gait.speedStraight, wanted, m_lobbyPlayerPreset->speedDump * Clock::FrameTime());
  Fall();
  Turn(way);

  Animate(/*dampTime=*/0);
  m_animator->SetBool("Is Obstacle", obstacle > 0);
  m_animator->SetFloat("Obstacle Height", obstacle);
}

float LobbyPlayerMover::ObstacleHeight(Vec3 way) const {
  const auto hit = Physics::Cast({m_obstacleRaycastOrigin->Position(), way}, m_lobbyPlayerPreset->obstacleDistance,
                                 Layers::GetLayerMasks({"Level", "Ignore Raycast"}));
  return hit ? hit->Object().Scale().y : 0;
}

void LobbyPlayerMover::Fall() {
  constexpr float Gravity = 9.8f;
  if (m_body->IsGrounded()) m_fallingSpeed = 0;
  m_fallingSpeed -= Gravity * Clock::FrameTime();
  m_body->Move({0, m_fallingSpeed * Clock::FrameTime(), 0});
}

void LobbyPlayerMover::Turn(Vec3 way) {
  m_gait.angleRaw = 0;
  if (!m_gait.hasInput) return;
  m_gait.angleRaw = SignedAngle(Object().Forward(), way, {0, 1, 0}) / 180;
  const float wanted =
      std::copysign(m_lobbyPlayerPreset->playerRotationModifer.At(std::abs(m_gait.angleRaw)), m_gait.angleRaw);
  m_gait.moveAngle = MoveTowards(m_gait.moveAngle, wanted, m_lobbyPlayerPreset->rotationDump * Clock::FrameTime());
}

void LobbyPlayerMover::Follow() {
  Controller()->IKAimController()->RotateSmooth(m_transformView->HorizontalHeadAngle,
                                                m_transformView->VerticalLookAngle, 1);
  Object().SetRotation(AngleAxis(m_transformView->HorizontalLookAngle, {0, 1, 0}));
  Animate(/*dampTime=*/0.15f);
}

void LobbyPlayerMover::Animate(float dampTime) {
  m_animator->SetFloat("Speed Straight", m_gait.speedStraight, dampTime, Clock::FrameTime());
  m_animator->SetFloat("Angle Movement", m_gait.moveAngle, dampTime, Clock::FrameTime());
  m_animator->SetFloat("Angle Raw", m_gait.angleRaw, dampTime, Clock::FrameTime());
  m_animator->SetBool("HasInput", m_gait.hasInput);
}

void LobbyPlayerMover::WriteState(ByteWriter& to) {
  to.Put(m_gait.speedStraight);
  to.Put(m_gait.moveAngle);
  to.Put(m_gait.hasInput);
  to.Put(m_gait.angleRaw);
}

void LobbyPlayerMover::ReadState(ByteReader& from) {
  Gait gait;
  gait.speedStraight = from.Get<float>();
  gait.moveAngle = from.Get<float>();
  gait.hasInput = from.Get<bool>();
  gait.angleRaw = from.Get<float>();
  if (from.Ok()) m_gait = gait;
}

static const Registered<LobbyPlayerMover> registered;

}  // namespace game
