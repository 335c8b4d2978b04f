#include "game/input/cameras/SpectatorCameraController.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>

#include "engine/animation/Motion.h"
#include "engine/audio/Audio.h"
#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/cameras/CameraDamper.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"

namespace game {
namespace {

constexpr Vec3 Up{0, 1, 0};

// Where the camera stands around a player. While it flies there, that is on the side from which it comes. Then it goes
// behind the player's shoulder. It leaves places from which a wall hides the player, or soon will.
class OrbitState final : public ICameraState {
 public:
  OrbitState(Ref<SceneObject> target, Vec3 start, Ref<SpectatorCameraContainer> data, Ref<CameraDamper> damper)
      : m_target(target), m_data(data), m_damper(damper), m_yaw(ToEuler(LookRotation(target->Position() - start)).y) {
    if (!HasRoom(m_yaw)) m_yaw = Behind();
    if (m_damper) m_damper->Initialize(target);
  }

  Vec3 TargetPosition() const override { return m_position; }
  Quat TargetRotation() const override { return FromEuler({0, m_yaw, 0}); }

  void OnLateUpdate() override {
    if (!m_target) return;
    constexpr float Soon = 0.25f;                          // seconds for which the player's way is foreseen
    constexpr float Haste = 4, Alarm = 12, Sidewards = 4;  // per second
    const Vec3 now = m_target->Position();
    m_soon = (now - std::exchange(m_before, now)) * Soon / std::max(Clock::FrameTime(), 0.001f);
    const auto isFree = [&](float degrees) { return HasRoom(MoveTowardsAngle(m_yaw, Behind(), degrees)); };
    m_flight -= Clock::FrameTime();
    if (!isFree(0)) {
      TurnTo(NextRoom(), Alarm);
    } else if (m_flight < 0 && isFree(15) && isFree(45)) {
      TurnTo(Behind(), Haste);
    }
    m_aside = MoveTowards(m_aside, IsFree(m_yaw, 1) ? 1 : 0, Sidewards * Clock::FrameTime());
    m_position = Place(m_yaw, m_aside);
    if (m_damper) m_position += m_damper->CalculateOffset();
  }

 private:
  void TurnTo(float yaw, float haste) {
    constexpr float Fastest = 360;  // degrees a second
    const float next = LerpAngle(m_yaw, yaw, 1 - std::exp(-haste * Clock::FrameTime()));
    m_yaw = MoveTowardsAngle(m_yaw, next, Fastest * Clock::FrameTime());
  }
  float NextRoom() const {
    for (const float away : {20, -20, 45, -45, 70, -70, 90, -90, 135, -135, 180})
      if (HasRoom(m_yaw + away)) return m_yaw + away;
    return Behind();
  }
  float Behind() const { return ToEuler(m_target->Rotation()).y; }
  Vec3 Middle() const { return m_target->Position() + Up * m_data->offset.y; }
  // Where the camera stands. `aside`: 1 over the shoulder, 0 straight behind.
  Vec3 Place(float yaw, float aside) const {
    return Middle() - FromEuler({0, yaw, 0}) * Vec3(aside * m_data->offset.x, 0, m_data->offset.z);
  }
  bool IsFree(float yaw, float aside) const {
    const auto isFree = [&](Vec3 way) {
      return !Physics::CastLine(Middle() + way, Place(yaw, aside) + way, m_data->worldLayers);
    };
    return isFree(Vec3(0)) && isFree(m_soon);
  }
  bool HasRoom(float yaw) const { return IsFree(yaw, 1) || IsFree(yaw, 0); }

  Ref<SceneObject> m_target;
  Ref<SpectatorCameraContainer> m_data;
  Ref<CameraDamper> m_damper;
  Vec3 m_position{0}, m_before = m_target->Position();
  Vec3 m_soon{0};  // how far the target will move within `Soon`
  float m_aside = 1;
  float m_yaw;                                // degrees
  float m_flight = m_data->cameraFlightTime;  // seconds until the camera has arrived
};

}  // namespace

void SpectatorCameraController::OnStart() {
  Broadcaster::On<BattleFinished>() += {this, &SpectatorCameraController::ActivateSpectatorCamera};
  StartRoutine(WaitForPlayer());
}

Routine SpectatorCameraController::WaitForPlayer() {
  co_await until([this] {
    m_player = FindController<IGamePlayerController>();
    return bool(m_player);
  });
  m_player->LocalPlayerStartDying += {this, &SpectatorCameraController::OnDying};
  m_player->LocalPlayerRespawned += {this, &SpectatorCameraController::DisableSpectatorCamera};
}

void SpectatorCameraController::OnDying(const PlayerDeathEventData& death) {
  m_targetPlayer = death.Killer ? death.Killer : m_player;
  m_reach = Physics::Endless;
  const SceneObject& eyes = *m_player->CameraInfo()->cameraTransform;
  Object().SetPosition(eyes.Position());
  Object().SetRotation(eyes.Rotation());
  Show(true);
  m_watching.Stop();
  m_watching = StartRoutine(Watch());
}

void SpectatorCameraController::DisableSpectatorCamera() {
  m_watching.Stop();
  m_isActive = false;
  m_currentState.reset();
  m_targetPlayer = nullptr;
  m_seen = nullptr;
  Show(false);
}

// Shows the battle through this camera instead of the player's own. Sounds are heard from there, too.
void SpectatorCameraController::Show(bool on) {
  m_camera->Enable(on);
  Object().FindInChildren<AudioListener>()->Enable(on);
  const Ref<CameraInfoModel> own = m_player ? m_player->CameraInfo() : nullptr;
  if (own) own->mainCamera->Enable(!on);
}

Routine SpectatorCameraController::Watch() {
  co_await LookAtBody();
  if (m_targetPlayer && m_targetPlayer != m_player) {
    FlyToKiller();
    co_await until([this] { return !m_targetPlayer || m_targetPlayer->IsDead(); });
  }
  m_isActive = false;
  co_await LookAround();
}

Ref<SceneObject> SpectatorCameraController::Body() const {
  if (!m_player) return nullptr;
  const Ref<RagdollController> falling = RagdollPool::Instance().GetSpawnedRagdollBy(*m_player);
  const Ref<CharacterInfoModel> body = falling ? falling->Info() : m_player->CharacterInfo();
  return body ? body->bodyPoint : nullptr;
}

Routine SpectatorCameraController::LookAtBody() {
  const float length = m_data->timeToWaitBeforeDeath;
  constexpr float Above = 0.5f, Behind = 1.2f;  // metres from the eyes, which are inside the body now
  const Vec3 ahead = Object().Forward();
  const Vec3 start = Object().Position() + Up * Above - Normalized({ahead.x, 0, ahead.z}) * Behind;
  const Ref<SceneObject> head = m_targetPlayer->HeadPoint();
  const Vec3 stop = start + Up + (head ? Normalized(head->Position() - start) : Vec3(0));
  for (float time = 0; time < length; time += Clock::FrameTime()) {
    if (const Ref<SceneObject> body = Body()) {
      Object().SetPosition(Lerp(start, stop, time / length));
      const Vec3 way = body->Position() - Object().Position();
      if (glm::length(way) > m_maxDeathDistance) co_return;
      if (way != Vec3(0)) Object().SetRotation(LookRotation(way));
      m_seen = body;  // OnLateFrame keeps the camera where no wall hides the body
    }
    co_await nextFrame();
  }
}

void SpectatorCameraController::FlyToKiller() {
  m_start = {Object().Position(), Object().Rotation()};
  m_flight = 0;
  m_currentState = std::make_unique<OrbitState>(m_targetPlayer->Object(), m_start.position, m_data, m_cameraDamper);
  ActivateSpectatorCamera();
}

// Looks over the killer's shoulder. If a wall is behind the killer, the camera comes nearer at once. Where that is too
// near, it rises above the killer's head as well. Once there is room again, it goes back slowly.
void SpectatorCameraController::Follow(Vec3 head) {
  constexpr float Nearest = 1.2f;  // metres from the killer's head
  constexpr float Back = 1;        // seconds in which the camera goes back to its usual distance
  constexpr float Beside = 0.3f;   // radians from the killer's head to the middle of the picture, at most
  m_currentState->OnLateUpdate();
  const Vec3 way = m_currentState->TargetPosition() - head;
  const float length = glm::length(way);
  Object().SetPosition(head + way);
  const float room = std::sqrt(CheckCollision(head, m_offset, m_data->worldLayers));
  m_reach = std::min(room, m_reach + length / Back * Clock::FrameTime());
  const float above = std::sqrt(std::max(Nearest * Nearest - m_reach * m_reach, 0.0f));
  Object().SetPosition(head + way * (m_reach / length) + Up * above);
  CheckCollision(head, 0, m_data->worldLayers);
  if (m_flight < 1) {
    m_flight += Clock::FrameTime() / m_data->cameraFlightTime;
    const float part = Eased(Ease::InOut, std::min(m_flight, 1.0f));
    const Vec3 onTheWay = Lerp(m_start.position, Object().Position(), part);
    // A wall between `onTheWay` and the killer ends the flight: CheckCollision would press the camera against the
    // killer.
    if (Physics::CastLine(onTheWay, head, m_data->worldLayers)) {
      m_flight = 1;
    } else {
      Object().SetPosition(onTheWay);
      CheckCollision(head, 0, m_data->worldLayers);
    }
  }
  const Vec3 ahead = head + m_currentState->TargetRotation() * Vec3(0, 0, 2 * m_reach);
  const auto wayTo = [&](Vec3 at) { return Normalized(at - Object().Position()); };
  const Quat view = LookRotation(MoveTowards(wayTo(head), wayTo(ahead), Beside));
  Object().SetRotation(Nlerp(m_start.rotation, view, std::min(8 * m_flight, 1.0f)));
}

// The direction in which one sees most of the battle from here, a little downwards.
Quat SpectatorCameraController::WidestView() const {
  constexpr int Ways = 16;
  constexpr float Farthest = 30, Down = 12;  // metres, degrees
  const auto turn = [](int way) { return 360.0f * float(way) / Ways; };
  std::array<float, Ways> free{};
  for (int way = 0; way < Ways; ++way) {
    const Vec3 ahead = FromEuler({0, turn(way), 0}) * Vec3(0, 0, 1);
    const auto wall = Physics::Cast({Object().Position(), ahead}, Farthest, m_data->worldLayers);
    free[std::size_t(way)] = wall ? wall->distance : Farthest;
  }
  const auto width = [&](int way) {
    return free[std::size_t(way)] + free[std::size_t(way + 1) % Ways] + free[std::size_t(way + Ways - 1) % Ways];
  };
  return FromEuler({Down, turn(std::ranges::max(std::views::iota(0, Ways), {}, width)), 0});
}

// Once there is no killer to follow, turns the camera to where most of the battle is. Else the player might look at the
// ground until the next life.
Routine SpectatorCameraController::LookAround() {
  m_seen = nullptr;
  const float length = m_data->cameraFlightTime;
  const Quat start = Object().Rotation(), stop = WidestView();
  for (float time = 0; time < length;) {
    time += Clock::FrameTime();
    Object().SetRotation(Nlerp(start, stop, std::min(time / length, 1.0f)));
    co_await nextFrame();
  }
}

void SpectatorCameraController::OnLateFrame() {
  const bool follows = m_isActive && m_currentState && m_targetPlayer && !m_targetPlayer->IsDead();
  const Ref<SceneObject> head = follows ? m_targetPlayer->HeadPoint() : nullptr;
  if (head) return Follow(head->Position());
  // Keeps the body in sight, even while the camera rests: the map and the body may move.
  if (!m_seen) return;
  constexpr float Near = 0.8f;  // metres; nearer, the camera would be inside the body
  const Vec3 seen = m_seen->Position();
  if (CheckCollision(seen, 0, m_data->worldLayers) >= Near * Near) return;
  Object().SetPosition(seen + Up * Near);
  CheckCollision(seen, 0, m_data->worldLayers);
}

static const Registered<SpectatorCameraController> registered;

}  // namespace game
