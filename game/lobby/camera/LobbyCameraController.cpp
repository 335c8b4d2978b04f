#include "game/lobby/camera/LobbyCameraController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/data/players/LobbyContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/Joystick.h"
#include "game/input/cameras/CameraDamper.h"
#include "game/lobby/ILobbySceneController.h"
#include "game/lobby/LobbyEvents.h"
#include "game/lobby/camera/LobbyCameraStates.h"
#include "game/lobby/people/FloatingNickname.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/lobby/people/LobbyPlayerMover.h"
#include "game/presentation/IKAimController.h"
#include "game/session/room/RoomEvents.h"

namespace game {
namespace {

Global<Ref<LobbyCameraController>> current;

}  // namespace

Ref<LobbyCameraController> LobbyCameraController::Current() { return *current; }

LobbyCameraController::LobbyCameraController()
    : m_leftInputChecker({.hasInput = [this] { return !m_isMoving && Joystick::HasLeftSideTouches(); },
                          .horizontalAxis = [] { return Joystick::GetAxis("Horizontal"); },
                          .verticalAxis = [] { return Joystick::GetAxis("Vertical"); }}),
      m_rightInputChecker({.hasInput = [this] { return !m_isMoving && Joystick::HasRightSideTouches(); },
                           .horizontalAxis = [] { return Joystick::GetAxis("Mouse X"); },
                           .verticalAxis = [] { return Joystick::GetAxis("Mouse Y"); }}) {}
LobbyCameraController::~LobbyCameraController() = default;

void LobbyCameraController::OnCreate() {
  AbstractCameraController::OnCreate();
  *current = this;
  m_camera->nearPlane = m_nearPlane;
  Broadcaster::On<LobbyPlayerInstantiated>() += {this, &LobbyCameraController::OnPlayer};
  Broadcaster::On<EnableMainRenderer>() += {this, &LobbyCameraController::OnMainRenderer};
}

void LobbyCameraController::OnStart() { StartRoutine(HideCoveredNicknames()); }

void LobbyCameraController::OnPlayer(const LobbyPlayerInstantiated& entered) {
  m_targetPlayer = entered.player;
  if (m_cameraDamper) m_cameraDamper->Initialize(m_targetPlayer->Object());
  m_targetPlayer->StateEntered += {this, &LobbyCameraController::OnPlayerState};
  SetOrbitState();
}

void LobbyCameraController::OnPlayerState(const StateInfo& state) {
  const AnimationTrigger* move =
      m_data->FindTrigger([&](std::string_view name) { return NameHash(name) == state.nameHash; });
  if (move) m_moves.push_back(std::make_unique<CameraMove>(*move, m_targetPlayer->Object()));
}

// When a preview takes the lobby's place, the camera still draws two frames, until the preview's picture is there.
void LobbyCameraController::OnMainRenderer(const EnableMainRenderer& renderer) {
  m_isMainRendererOn = renderer.on;
  if (m_isInEditor && renderer.on) SetOrbitState();
  WaitForFrames(m_isMainRendererOn ? 0 : 2, [this] { m_camera->Enable(m_isMainRendererOn); });
}

Quat LobbyCameraController::ZeroOffsetRotation() const { return AngleAxis(ToEuler(Object().Rotation()).y, {0, 1, 0}); }

void LobbyCameraController::SetOrbitState() {
  m_isInEditor = false;
  SetState(std::make_unique<OrbitState>(OrbitState::Settings{.target = m_targetPlayer->Object(),
                                                             .data = m_data,
                                                             .left = &m_leftInputChecker,
                                                             .right = &m_rightInputChecker,
                                                             .damper = m_cameraDamper}));
}

void LobbyCameraController::SetCharacterEditorState() {
  if (!m_targetPlayer) return;
  auto state = std::make_unique<CharacterEditorState>(m_targetPlayer->Object(), m_data);
  state->OnLateUpdate();
  // In front of the hall's wardrobe there is no room for the camera: it would stand inside the wardrobe.
  if (Physics::CastLine(m_targetPlayer->HeadPoint()->Position(), state->TargetPosition(), m_data->worldLayers)) return;
  SetState(std::move(state));
  m_isInEditor = true;
}

void LobbyCameraController::SetState(std::unique_ptr<ICameraState> state) {
  StopCurrentTransition();
  const std::unique_ptr<ICameraState> before = std::exchange(m_currentState, std::move(state));
  if (before) m_transition = StartRoutine(MoveOver(before->TargetPosition(), before->TargetRotation()));
}

Routine LobbyCameraController::MoveOver(Vec3 from, Quat fromRotation) {
  constexpr float Seconds = 0.5f;
  for (float time = 0; time < Seconds;) {
    co_await nextFrame();
    time += Clock::FrameTime();
    Object().SetPosition(AroundPlayer(from, m_currentState->TargetPosition(), time / Seconds));
    Object().SetRotation(Slerp(fromRotation, m_currentState->TargetRotation(), time / Seconds));
  }
}

Vec3 LobbyCameraController::AroundPlayer(Vec3 from, Vec3 to, float share) const {
  Vec3 middle = m_targetPlayer->Object().Position();
  middle.y = Lerp(from.y, to.y, 0.5f);
  return middle + Slerp(from - middle, to - middle, share);
}

void LobbyCameraController::OnLateFrame() {
  if (!m_targetPlayer || !m_currentState) return;
  m_currentState->OnLateUpdate();
  if (!InTransition()) {
    Object().SetPosition(m_currentState->TargetPosition());
    Object().SetRotation(m_currentState->TargetRotation());
  }
  PlayMoves();
  const Vec3 head = m_targetPlayer->HeadPoint()->Position();
  const float distance = CheckCollision(head, m_data->cameraCollisionOffset, m_data->worldLayers);
  const float nearest = m_data->targetRendererToggleDistance;
  m_targetPlayer->SetVisible(distance > nearest * nearest);
}

// Plays the moves one after the other. Each begins in the frame after it became the first in m_moves.
void LobbyCameraController::PlayMoves() {
  if (m_isMoving && !m_moves.front()->Advance(*m_movedCamera, Object().Position(), Object().Rotation())) {
    m_moves.pop_front();
    m_isMoving = false;
  } else {
    m_isMoving = !m_moves.empty();
  }
}

// A standing character looks where the camera looks or, if the camera is in front of it, into the camera.
void LobbyCameraController::OnFrame() {
  if (!m_targetPlayer) return;
  m_leftInputChecker.Update();
  m_rightInputChecker.Update();
  IKAimController& aim = *m_targetPlayer->IKAimController();
  if (m_targetPlayer->Mover()->Velocity() != Vec3(0)) {
    aim.SetWeightSmooth(0, false, 1);
    return aim.StartLookingForward(2);
  }
  const Vec3 head = m_targetPlayer->HeadPoint()->Position(), camera = Object().Position();
  float angle = Angle(head - camera, m_targetPlayer->Object().Forward());
  const bool isInFront = angle > 90;
  if (isInFront) angle = 180 - angle;
  aim.SetWeightSmooth(1, false, 1);
  if (angle < aim.MaxAngle()) {
    aim.StopReturningCamera();
    aim.SetTargetSmooth(isInFront ? camera : 2.0f * head - camera, 1);
  } else {
    aim.LookForwardSmoothWithDelay(2, 0.4f);
  }
}

// Checks one character a frame.
Routine LobbyCameraController::HideCoveredNicknames() {
  constexpr float FadeSeconds = 0.1f;
  for (;; co_await nextFrame()) {
    const auto scene = FindController<ILobbySceneController>();
    if (!scene) continue;
    for (const Ref<PlayerModel>& other : scene->OtherPlayerModels()) {
      if (!other || !other->Nickname || !other->Nickname->Showing()) continue;
      const auto* player = dynamic_cast<LobbyPlayerController*>(other->LobbyController.Get());
      other->Nickname->SetAlphaGraphic(FadeSeconds, !IsCovered(*player));
      co_await nextFrame();
    }
  }
}

bool LobbyCameraController::IsCovered(const LobbyPlayerController& player) const {
  const LayerMask walls{~Layers::GetLayerMasks({"Level", "Ignore Raycast"}).bits};
  const Vec3 label = player.HeadPoint()->Position() + Vec3(0, player.Nickname()->PositionY(), 0);
  const auto hit = Physics::CastLine(Object().Position(), label, walls);
  if (hit && &hit->Object().Root() != &player.Object()) return true;
  return std::ranges::any_of(FindController<ILobbySceneController>()->OtherPlayerModels(), [&](const auto& other) {
    return other->Nickname && player.Nickname()->IsUnder(*other->Nickname);
  });
}

static const Registered<LobbyCameraController> registered;

}  // namespace game
