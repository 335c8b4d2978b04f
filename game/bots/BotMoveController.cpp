#include "game/bots/BotMoveController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "game/battle/IBattleSceneController.h"
#include "game/bots/BotController.h"
#include "game/bots/BotHelper.h"
#include "game/bots/BotNavMeshController.h"
#include "game/bots/BotPool.h"
#include "game/bots/ChanceArray.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/IKAimController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {
namespace {

constexpr float Close = 1;     // metres from a destination at which the bot has arrived
constexpr float There = 0.1f;  // metres from a cover, or from the end of a step aside, at which the bot has arrived

// The direction of `way` in degrees: sideways, up.
Vec2 ViewTo(Vec3 way) {
  return {glm::degrees(std::atan2(way.x, way.z)), glm::degrees(std::atan2(way.y, glm::length(Vec2(way.x, way.z))))};
}

}  // namespace

Routine BotMoveController::InitializationImpl() {
  m_agent = Object().Find<NavAgent>();
  m_way = Object().Find<BotNavMeshController>();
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
  m_way->ResetPath();
  m_view = {ToEuler(Object().Rotation()).y, 0};
  if (const BotPath* path = FindController<BotPool>()->GetBotPath(Object().Position())) m_walk = PathWalk(*path);
}

void BotMoveController::FollowPath() {
  Calm();
  if (!m_way->ReachedDestination(Close)) return;
  if (m_walk.IsEmpty()) TakePath();  // a new master may not have a path for the bot yet
  m_walk.Advance();
  if (const std::optional<Vec3> point = m_walk.Point()) m_way->SetDestination(*point);
}

void BotMoveController::GoTo(const std::function<Vec3()>& choosePlace) {
  Calm();
  if (m_way->ReachedDestination(Close)) m_way->SetDestination(choosePlace());
}

void BotMoveController::Calm() {
  m_dodging = {};
  m_hiding = {};
}

void BotMoveController::Stand() { m_way->ResetPath(); }

void BotMoveController::Chase(Vec3 place) {
  if (!m_hiding.isOn) m_way->SetDestination(place);
}

void BotMoveController::Hide(Vec3 from) {
  constexpr double Patience = 4;  // seconds in one cover: enough to reload
  const bool isSeenThere =
      m_hiding.hasCover && m_way->ReachedDestination(There) && !BotHelper::IsCovered(Object().Position(), from);
  if (!m_hiding.isOn || isSeenThere) {
    const std::optional<Vec3> cover = BotHelper::FindCover(Object().Position(), from);
    m_hiding = {.isOn = true, .hasCover = cover.has_value(), .until = Clock::Now() + Patience, .from = from};
    if (cover) m_way->SetDestination(*cover);
  }
  if (!m_hiding.hasCover) Step(from);
}

bool BotMoveController::IsHiding() const { return m_hiding.isOn && Clock::Now() < m_hiding.until; }

void BotMoveController::Fight(Vec3 enemy) {
  m_hiding = {};
  Step(enemy);
}

// Goes nearer to the enemy, or dodges aside once it is near enough.
void BotMoveController::Step(Vec3 enemy) {
  const float near = std::min(float(m_bot->Config().attack_distance), m_bot->Hands().EffectiveDistance());
  if (glm::distance(enemy, Object().Position()) > near) {
    m_dodging.isOn = false;  // else the bot would run all the way to the enemy before it dodges again
    if (glm::distance(enemy, m_way->Destination()) > Close || m_way->ReachedDestination(Close))
      m_way->SetDestination(enemy);
  } else if ((Clock::Now() >= m_dodging.pauseUntil || IsBeforeFriend()) &&
             (!m_dodging.isOn || m_way->ReachedDestination(There))) {
    Dodge();
  }
}

// Whether the bot is in the line of fire of somebody on its own side.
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

// Steps aside, or stands still for a while.
void BotMoveController::Dodge() {
  constexpr float Share = 0.7f, ShortestPause = 1;
  const BotConfigModel& config = m_bot->Config();
  Random& random = Random::Shared();
  m_dodging.isOn = true;
  m_way->ResetPath();
  if (!IsBeforeFriend() && ChanceArray(config.chance_counter_attack).Draw() == 0) {
    m_dodging.pauseUntil = Clock::Now() + random.Between(ShortestPause, float(config.dodge_stop_time));
    return;
  }
  const float side = random.Below(2) == 0 ? 1 : -1;
  const float way = Share * random.Between(float(config.dodge_distance_min), float(config.dodge_distance_max));
  const Vec3 from = Object().Position();
  if (const auto end = NavMesh::Current().Walk(from, from + Object().Right() * side * way)) m_way->SetDestination(*end);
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
    m_velocity = ClampLength(m_way->GetDesiredVelocity(), m_agent->speed);  // zero while others stop the bot
    if (!player.IsStunned()) Look();
    sync->VerticalLookAngle = m_view.y;
  } else {
    m_view = {sync->HorizontalLookAngle, sync->VerticalLookAngle};
  }
  Pose();
  if (m_bot->CurrentBotPreset().IsMoveByPoints) Animate();
}

void BotMoveController::Look() {
  constexpr float Ahead = 3;  // metres: the bot looks round a corner before it gets there
  if (m_watched && !m_watched->IsDead()) {
    Turn(ViewTo(m_watched->Object().Position() - BotHelper::EyeOf(m_bot->Player())));
  } else if (m_hiding.isOn && m_way->ReachedDestination(Close)) {
    Turn(ViewTo(m_hiding.from - Object().Position()));
  } else if (glm::length(m_velocity) > 0.5f && m_agent->RemainingDistance() > 0) {
    Turn({ViewTo(m_agent->PointAhead(Ahead) - Object().Position()).x, 0});
  }
}

// Turns the view as a player's thumb does: fast at first, then slowly.
void BotMoveController::Turn(Vec2 wanted) {
  constexpr float Haste = 8;                    // degrees per second for each degree that remains
  constexpr float Fastest = 360, Slowest = 20;  // degrees per second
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
    aim->SetTarget(BotHelper::EyeOf(m_bot->Player()) + FromEuler({-m_view.y, m_view.x, 0}) * Vec3(0, 0, FarAway));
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
