#include "game/bots/BotMoveController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/CharacterController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/bots/BotController.h"
#include "game/bots/BotPool.h"
#include "game/bots/BotSight.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/IKAimController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {
namespace {

constexpr float Close = 1;  // metres: has arrived

// Degrees: sideways, up.
Vec2 ViewTo(Vec3 way) {
  return {glm::degrees(std::atan2(way.x, way.z)), glm::degrees(std::atan2(way.y, glm::length(Vec2(way.x, way.z))))};
}

}  // namespace

Routine BotMoveController::InitializationImpl() {
  m_agent = Object().Find<NavAgent>();
  m_body = Object().Find<CharacterController>();
  m_bot = Object().Find<BotController>();
  m_animation = Object().Find<AnimationSyncController>();
  co_return;
}

void BotMoveController::OnPlayerInitialized() {
  m_agent->speed = FindController<IBattleSceneController>()->PlayerPreset().speedRun;
  m_view = {ToEuler(Object().Rotation()).y, 0};
}

void BotMoveController::TakePath() {
  Calm();
  m_agent->ResetPath();
  m_view = {ToEuler(Object().Rotation()).y, 0};
  if (const BotPath* path = FindController<BotPool>()->GetBotPath(Object().Position())) m_walk = PathWalk(*path);
}

bool BotMoveController::HasArrived(float close) const {
  constexpr double Patience = 1;  // seconds that somebody may stand in its way
  return m_agent->RemainingDistance() < close || Clock::Now() > std::max(m_markTime, m_setOut) + Patience;
}

void BotMoveController::SetOut(Vec3 place) {
  m_agent->SetDestination(place);
  m_goal = place;
  m_setOut = Clock::Now();
}

void BotMoveController::FollowPath() {
  Calm();
  if (!HasArrived(Close)) return;
  if (m_walk.IsEmpty()) TakePath();  // of a bot that was another master's
  m_walk.Advance();
  if (const std::optional<Vec3> point = m_walk.Point()) SetOut(*point);
}

void BotMoveController::GoTo(const std::function<Vec3()>& choosePlace) {
  Calm();
  if (HasArrived(Close)) SetOut(choosePlace());
}

void BotMoveController::Calm() {
  m_dodging = {};
  m_hiding = {};
}

void BotMoveController::Stand() { m_agent->ResetPath(); }

void BotMoveController::Chase(Vec3 place) {
  if (!m_hiding.isOn) SetOut(place);
}

void BotMoveController::Hide(Vec3 from) {
  if (!std::exchange(m_hiding.isOn, true)) {
    m_hiding.from = from;
    const std::optional<Vec3> cover = FindCover(Object().Position(), from);
    m_hiding.hasCover = cover.has_value();
    if (cover) SetOut(*cover);
  }
  if (!m_hiding.hasCover) Step(from);
}

void BotMoveController::Fight(Vec3 enemy) {
  m_hiding = {};
  Step(enemy);
}

// Nearer, or aside.
void BotMoveController::Step(Vec3 enemy) {
  constexpr float Done = 0.1f;  // with a step aside
  const float near = std::min(float(m_bot->Config().attack_distance), m_bot->Hands().EffectiveDistance());
  if (glm::distance(enemy, Object().Position()) > near) {
    m_dodging.isOn = false;  // or it would run on until it stands on their toes
    if (glm::distance(enemy, m_goal) > Close || HasArrived(Close)) SetOut(enemy);
  } else if ((Clock::Now() >= m_dodging.pauseUntil || IsBeforeFriend()) && (!m_dodging.isOn || HasArrived(Done))) {
    Dodge();
  }
}

// Somebody of its own side, the player above all, would have to shoot through it.
bool BotMoveController::IsBeforeFriend() const {
  constexpr float Reach = 15, Width = 0.7f;  // metres
  const PlayerModel& me = *m_bot->Player().CurrentPlayerModel();
  return std::ranges::any_of(FindController<IBattleSceneController>()->AllPlayerModels(), [&](const auto& other) {
    if (!other->Controller || other->Controller->IsDead() || AreOpponents(me, *other)) return false;
    const SceneObject& shooter = other->Controller->Object();
    const Vec3 way = glm::inverse(shooter.Rotation()) * (Object().Position() - shooter.Position());
    return way.z > 0 && way.z < Reach && std::abs(way.x) < Width;
  });
}

// A step aside, or none for a while.
void BotMoveController::Dodge() {
  constexpr float Share = 0.7f, ShortestPause = 1;
  const BotConfigModel& config = m_bot->Config();
  Random& random = Random::Shared();
  m_dodging.isOn = true;
  m_agent->ResetPath();
  if (!IsBeforeFriend() && random.Below(100) >= config.chance_counter_attack) {
    m_dodging.pauseUntil = Clock::Now() + random.Between(ShortestPause, float(config.dodge_stop_time));
    return;
  }
  const float side = random.Below(2) == 0 ? 1 : -1;
  const float way = Share * random.Between(float(config.dodge_distance_min), float(config.dodge_distance_max));
  const Vec3 from = Object().Position();
  if (const auto end = NavMesh::Current().Walk(from, from + Object().Right() * side * way)) SetOut(*end);
}

float BotMoveController::AngleTo(Vec3 place) const {
  return std::abs(DeltaAngle(m_view.x, ViewTo(place - Object().Position()).x));
}

void BotMoveController::OnFrame() {
  if (!PlayerInitialized()) return;
  const IGamePlayerController& player = m_bot->Player();
  const bool isOurs = player.IsControlable();
  m_agent->Enable(isOurs && !player.IsDead() && m_bot->CurrentBotPreset().IsMoveByPoints);
  if (player.IsDead()) return;
  const auto sync = Object().Find<PhotonTransformViewCustom>();
  if (isOurs) {
    m_velocity = m_agent->Velocity();
    Look();
    sync->VerticalLookAngle = m_view.y;
  } else {
    m_view = {sync->HorizontalLookAngle, sync->VerticalLookAngle};
  }
  Pose();
  if (m_bot->CurrentBotPreset().IsMoveByPoints) Animate();
}

// Who is stuck, between a wall and the wagon for example, goes through it until it is past.
bool BotMoveController::IsSomethingInTheWay() {
  constexpr float Reach = 0.7f;
  constexpr double Patience = 1.5;
  const auto isOther = [this](const Ref<Collider>& near) { return &near->Object().Root() != &Object(); };
  const LayerMask who = Layers::Mask({"Default", "Player", "Enemy", "Friend"});
  const bool isThere = std::ranges::any_of(Physics::Overlap(Object().Position(), Reach, who), isOther);
  m_goesThrough = isThere && (m_goesThrough || Clock::Now() > m_markTime + Patience);
  return isThere && !m_goesThrough;
}

// The ground's mesh knows the walls, but neither people nor what moves.
void BotMoveController::OnLateFrame() {
  constexpr float Leap = 1;  // metres: it was put elsewhere
  const Vec3 wanted = Object().Position(), way = wanted - m_lastPlace;
  if (m_agent && m_agent->IsActiveAndEnabled() && glm::length(way) < Leap && IsSomethingInTheWay()) {
    Object().SetPosition(m_lastPlace);
    Squeeze({way.x, 0, way.z});
    const Vec3 root(0, m_agent->baseOffset, 0);
    const auto reached = NavMesh::Current().Walk(m_lastPlace - root, Object().Position() - root);
    Object().SetPosition(reached ? *reached + root : m_lastPlace);
  }
  m_lastPlace = Object().Position();
  if (glm::distance(m_mark, m_lastPlace) < Close) return;
  m_mark = m_lastPlace;
  m_markTime = Clock::Now();
}

// Past whoever is in its way: to the right, as people do, and then to the left.
void BotMoveController::Squeeze(Vec3 way) {
  constexpr double Patience = 0.5;
  const Vec3 from = Object().Position();
  m_body->Move(way);
  if (glm::distance(from, Object().Position()) >= glm::length(way) / 2) return;
  const Vec3 right = glm::cross(Vec3(0, 1, 0), way);
  m_body->Move(Clock::Now() < m_markTime + Patience ? right : -right);
}

void BotMoveController::Look() {
  constexpr float Ahead = 3;  // metres: into a corner before it gets there
  if (m_watched && !m_watched->IsDead()) {
    Turn(ViewTo(m_watched->Object().Position() - EyeOf(m_bot->Player())));
  } else if (m_hiding.isOn && HasArrived(Close)) {
    Turn(ViewTo(m_hiding.from - Object().Position()));
  } else if (glm::length(m_velocity) > 0.5f) {
    Turn({ViewTo(m_agent->PointAhead(Ahead) - Object().Position()).x, 0});
  }
}

// As a thumb turns the view: fast at first, then with care.
void BotMoveController::Turn(Vec2 wanted) {
  constexpr float Haste = 8, Fastest = 360, Slowest = 20;  // a second
  const auto turned = [&](float from, float to) {
    const float pace = std::clamp(std::abs(DeltaAngle(from, to)) * Haste, Slowest, Fastest);
    return MoveTowardsAngle(from, to, pace * Clock::FrameTime());
  };
  m_view = {turned(m_view.x, wanted.x), turned(m_view.y, wanted.y)};
}

void BotMoveController::Pose() const {
  constexpr float FarAway = 10;
  Object().SetRotation(FromEuler({0, m_view.x, 0}));
  if (const Ref<IKAimController> aim = m_bot->Player().IKAimController())
    aim->SetTarget(EyeOf(m_bot->Player()) + FromEuler({-m_view.y, m_view.x, 0}) * Vec3(0, 0, FarAway));
}

void BotMoveController::Animate() const {
  if (!m_animation) return;
  const Vec3 way = glm::inverse(Object().Rotation()) * m_velocity / m_agent->speed;
  m_animation->AnimateMovement(way.z, way.x);
}

void BotMoveController::WriteState(ByteWriter& to) {
  to.Put(true, m_velocity, std::int32_t{m_walk.BranchId()}, std::int32_t{m_walk.Index()});
}

void BotMoveController::ReadState(ByteReader& from) {
  if (!from.Get<bool>()) return;
  const auto velocity = from.Get<Vec3>();
  const auto branch = from.Get<std::int32_t>(), index = from.Get<std::int32_t>();
  if (!from.Ok() || !IsFinite(velocity)) return;
  m_velocity = velocity;
  if (!m_walk.IsEmpty() && !m_walk.SetPlace(branch, index)) {
    CinderLog::LogWarning("Invalid branch id {0} on deserialize, messege can be ignored if it appears once", branch);
  }
}

static const Registered<BotMoveController> registered;

}  // namespace game
