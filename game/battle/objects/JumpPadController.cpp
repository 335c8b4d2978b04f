#include "game/battle/objects/JumpPadController.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/ParticleSystem.h"
#include "game/audio/AudioHelper.h"
#include "game/audio/SoundController.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerStateController.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/IPlayerEffectController.h"

namespace game {
namespace {

// Carries a player's feet along an arc, and then removes itself. Obstacles may hold the player up, but the flight
// doesn't take longer for that.
class ForceJumpPadController final : public BaseGameObject {
 public:
  struct Route {
    JumpArc points;
    float speed = 1;
    Curve curve;
    Delegate<> onDestroy;
  };

  void SetRoute(Route route) {
    m_route = std::move(route);
    m_beside = Feet() - m_route.points.front();
  }

  void OnCreate() override { m_body = Object().Find<CharacterController>(); }

  void OnFrame() override {
    constexpr auto Last = std::tuple_size_v<JumpArc> - 1;
    const auto state = Object().Find<PlayerStateController>();
    const bool isCarried = state && state->CurrentState() == PlayerStateController::PlayerState::JumpPad;
    if (!isCarried || m_progress >= Last) {
      Destroy();
      Enable(false);
      return m_route.onDestroy();
    }
    constexpr float Step = 1 / 60.0f;
    InSteps(Step, [this] { m_progress += Clock::FrameTime() * m_route.speed * m_route.curve.At(m_progress / Last); });
    const auto behind = std::min(static_cast<std::size_t>(m_progress), Last - 1);
    const Vec3 onArc =
        Lerp(m_route.points[behind], m_route.points[behind + 1], m_progress - static_cast<float>(behind));
    constexpr float PointsToTheArc = 10;
    m_body->Move(onArc + Lerp(m_beside, Vec3(0), m_progress / PointsToTheArc) - Feet());
  }

 private:
  Vec3 Feet() const { return Object().Position() + m_body->center - Vec3(0, m_body->height / 2, 0); }

  Route m_route;
  Ref<CharacterController> m_body;
  float m_progress = 0;  // how many points of the arc the player has passed
  Vec3 m_beside{0};      // from the arc's first point to where the feet were at the start
};

}  // namespace

using enum PlayerStateController::PlayerState;

JumpArc MakeJumpArc(Vec3 pad, Vec3 landing, float height, bool isAsymmetric) {
  const Vec3 way = landing - pad, level{way.x, 0, way.z};
  const float bend = 1 + std::sqrt(std::max(1 - way.y / height, 0.0f));
  JumpArc arc{pad};
  for (std::size_t i = 1; i < arc.size(); ++i) {
    const float there = static_cast<float>(i) / static_cast<float>(arc.size());
    const float rise = isAsymmetric ? bend * there * (2 - bend * there) : 4 * there * (1 - there);
    arc[i] = pad + level * there + Vec3(0, height * rise, 0);
  }
  arc.back() = landing;
  return arc;
}

void JumpPadController::OnStart() {
  constexpr float Apart = 0.05f;
  const Vec3 pad = Object().Position();
  m_trajectory = MakeJumpArc(pad, m_landingPoint, m_height, glm::distance(m_finalPoint, m_landingPoint) > Apart);
  if (m_arrow) m_arrow->SetRotation(LookRotation(m_finalPoint - m_arrow->Position()));
  ControllersManager::Instance().GetControllerOrWait<IGamePlayerController>(
      {this, [this](Ref<IGamePlayerController> player) { m_player = player; }});
}

void JumpPadController::OnFrame() {
  if (CanThrow()) Throw();
}

bool JumpPadController::CanThrow() const {
  if (!m_player || m_player->Object().tag != PlayerTags::LOCAL_PLAYER) return false;
  const auto state = m_player->StateController()->CurrentState();
  if (state != Idle && state != Dash) return false;
  const float middle = m_player->Object().Find<CharacterController>()->height / 2;
  const Vec3 feet = m_player->Object().Position() - Vec3(0, middle, 0);
  return glm::distance(feet, Object().Position()) < m_radiusSphereCast;
}

void JumpPadController::Throw() {
  m_player->StateController()->SetState(JumpPad);
  if (const auto effects = m_player->PlayerEffectController()) {
    effects->ShowEffect(EffectType::JumpPad, EffectShowMode::Myself);
    if (const auto wind = effects->GetEffect(EffectType::JumpPad))
      wind->Object().SetRotation(LookRotation(m_landingPoint - Object().Position()));
  }
  Object().Find<NetObject>()->Call<&JumpPadController::JumpPadTurnOnVisualsRPC>(To::All);
  m_player->Object().Add<ForceJumpPadController>().SetRoute(
      {.points = m_trajectory, .speed = m_speed, .curve = m_curve, .onDestroy = {this, &JumpPadController::Land}});
  if (const auto sounds = Object().Find<SoundController>()) sounds->MakeSound(AudioHelper::JumpPadGroup);
}

void JumpPadController::Land() {
  Object().Find<NetObject>()->Call<&JumpPadController::JumpPadTurnOffVisualsRPC>(To::All);
  if (!m_player) return;
  // A player who died on the way must stay dead.
  const Ref<PlayerStateController> state = m_player->StateController();
  if (state->CurrentState() == JumpPad) state->SetState(Idle);
  if (const auto effects = m_player->PlayerEffectController()) effects->StopEffect(EffectType::JumpPad);
}

void JumpPadController::ListCalls(Calls& calls) {
  calls.On<From::Anybody, &JumpPadController::JumpPadTurnOnVisualsRPC, &JumpPadController::JumpPadTurnOffVisualsRPC>();
}

void JumpPadController::JumpPadTurnOnVisualsRPC() {
  AnimatorExtentions::SetTriggerWithCheck(Object().Find<Animator>(), "ActivateJump");
  if (m_particles) m_particles->Play();
}

void JumpPadController::JumpPadTurnOffVisualsRPC() {
  if (m_particles) m_particles->Stop();
}

static const Registered<JumpPadController> registered;

}  // namespace game
