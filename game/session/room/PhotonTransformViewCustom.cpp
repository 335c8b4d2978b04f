#include "game/session/room/PhotonTransformViewCustom.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerControllersManager.h"
#include "game/player/PlayerStateController.h"

namespace game {
namespace {

constexpr float AngleSteps = 10, SpeedSteps = 1000;  // sent in tenths of a degree, and thousandths of a unit of speed
constexpr int StatesAppliedDirectly = 2;             // how many first states a copy jumps to; it walks to later ones

std::int16_t Pack(float value, float steps) {
  return static_cast<std::int16_t>(std::clamp(value * steps, -32767.0f, 32767.0f));
}
float Unpack(std::int16_t packed, float steps) { return static_cast<float>(packed) / steps; }

// Finds a component also in the lobby, where characters have no PlayerControllersManager.
template <class T> Ref<T> FindOf(const SceneObject& character) {
  const Ref<PlayerControllersManager> components = character.Find<PlayerControllersManager>();
  return components ? components->GetControllerSafe<T>() : character.Find<T>();
}

Vec3 VelocityBetween(const auto& earlier, const auto& later) {
  constexpr float Leap = 5;  // metres; nobody walks that far from one state to the next
  const Vec3 way = later.position - earlier.position;
  if (glm::length(way) > Leap) return Vec3(0);
  // At least the usual interval: states that a bad connection held up arrive close together.
  const double time = std::max(later.arrived - earlier.arrived, 1.0 / Room::Current().statesPerSecond);
  return way / static_cast<float>(time);
}

}  // namespace

void PhotonTransformViewCustom::OnCreate() {
  m_view = Object().Find<NetObject>();
  m_move = FindOf<IMoveSync>(Object());
  m_state = FindOf<PlayerStateController>(Object());
  if (!m_targetSync) m_targetSync = Object();
}

void PhotonTransformViewCustom::OnStart() {
  if (m_view->IsMine()) SetSyncEnabled(true);
}

void PhotonTransformViewCustom::SetSyncEnabled(bool on) {
  if (!m_view->IsMine()) return CinderLog::LogError("No authority to change syncronization state");
  Switch(on);
}

// Switches the synchronization, which is off while the character lies dead.
void PhotonTransformViewCustom::Switch(bool on) {
  if (on && !m_syncEnabled) m_cameBack = Clock::Now();
  m_syncEnabled = on;
}

bool PhotonTransformViewCustom::HasJustComeBack() const {
  constexpr double ToBeHeardOf = 0.5;  // seconds until others have heard of the revival, also on a bad connection
  return m_syncEnabled && Clock::Now() < m_cameBack + ToBeHeardOf;
}

void PhotonTransformViewCustom::AppearAtNextState() {
  constexpr float OutOfSight = -10000;
  Object().SetPosition({0, OutOfSight, 0});
  m_snapshots.clear();
  m_current = 0;
  m_appliedDirectly = 0;
}

void PhotonTransformViewCustom::WriteState(ByteWriter& to) {
  to.Put(m_syncEnabled);
  if (!m_syncEnabled) return;
  const Vec3 sunk{0, m_move ? m_move->HeightOffset() : 0, 0};
  to.Put(Object().Position() + sunk);
  to.Put(ToEuler((m_targetSync ? *m_targetSync : Object()).Rotation()).y);
  to.Put(Pack(VerticalLookAngle, AngleSteps));
  if (m_syncHeadAngle) to.Put(Pack(HorizontalHeadAngle, AngleSteps));
  to.Put(Pack(m_move ? m_move->TargetSpeedStraight() : 0, SpeedSteps));
  to.Put(Pack(m_move ? m_move->TargetSpeedSide() : 0, SpeedSteps));
  to.Put(!m_move || m_move->Grounded());
}

void PhotonTransformViewCustom::ReadState(ByteReader& from) {
  const bool isSynced = from.Get<bool>();
  const SnapshotPlayer snapshot = isSynced ? ReadSnapshot(from) : SnapshotPlayer();
  if (!from.Ok() || glm::length(snapshot.position) > FarthestPlace) return;
  Switch(isSynced);  // HasJustComeBack needs it, and WriteState if this client takes over the character
  if (!isSynced && m_appliedDirectly == 0) {
    AppearAtNextState();  // a dead player's client sends no position: such a player stays out of sight until revived
  } else if (!isSynced) {
    m_snapshots.clear();
    m_current = 0;
  } else if (m_appliedDirectly < StatesAppliedDirectly) {
    ++m_appliedDirectly;
    Apply(snapshot);
  } else {
    Store(snapshot);
  }
}

PhotonTransformViewCustom::SnapshotPlayer PhotonTransformViewCustom::ReadSnapshot(ByteReader& from) const {
  SnapshotPlayer snapshot;
  snapshot.position = from.Get<Vec3>();
  snapshot.rotation = from.Get<float>();
  snapshot.verticalAngle = Unpack(from.Get<std::int16_t>(), AngleSteps);
  if (m_syncHeadAngle) snapshot.headAngle = Unpack(from.Get<std::int16_t>(), AngleSteps);
  snapshot.straightSpeed = Unpack(from.Get<std::int16_t>(), SpeedSteps);
  snapshot.sideSpeed = Unpack(from.Get<std::int16_t>(), SpeedSteps);
  snapshot.grounded = from.Get<bool>();
  return snapshot;
}

void PhotonTransformViewCustom::Apply(const SnapshotPlayer& snapshot) {
  Object().SetPosition(snapshot.position);
  Object().SetRotation(AngleAxis(snapshot.rotation, {0, 1, 0}));
  HorizontalLookAngle = snapshot.rotation;
  VerticalLookAngle = snapshot.verticalAngle;
  if (m_syncHeadAngle) HorizontalHeadAngle = snapshot.headAngle;
}

void PhotonTransformViewCustom::Store(const SnapshotPlayer& snapshot) {
  constexpr float Leap = 15;  // metres; a copy jumps to a state that is further away, and walks to nearer ones
  if (glm::distance(Object().Position(), snapshot.position) > Leap) {
    Apply(snapshot);
    m_snapshots.clear();
    m_current = 0;
  }
  m_snapshots.push_back(snapshot);
  SnapshotPlayer& newest = m_snapshots.back();
  newest.arrived = Clock::Now();
  if (m_snapshots.size() > 1) newest.velocity = VelocityBetween(m_snapshots.end()[-2], newest);
  if (std::cmp_greater(m_snapshots.size(), m_countSnapshots)) m_snapshots.erase(m_snapshots.begin());
}

void PhotonTransformViewCustom::OnFrame() {
  if (m_view->IsMine()) m_snapshots.clear();  // else the character would run to them once another client controls it
  if (m_current >= m_snapshots.size()) return;
  m_current = ChooseTarget();
  SnapshotPlayer& target = m_snapshots[m_current];
  const Vec3 way = target.position - Object().Position();
  const float share = HorizontalShare(target, way);
  MoveTo(m_current + 1 == m_snapshots.size() ? Extrapolated(target) : target.position, share);
  Turn(target);
  if (m_move) {
    const float speedShare = share * m_animationInterpolationSpeed;
    m_move->SetTargetSpeedSide(Lerp(m_move->TargetSpeedSide(), target.sideSpeed, speedShare));
    m_move->SetTargetSpeedStraight(Lerp(m_move->TargetSpeedStraight(), target.straightSpeed, speedShare));
  }
  if (glm::distance(Object().Position(), target.position) < m_snapshotThreshold) target.isReached = true;
}

// The snapshot after the newest one that was reached.
std::size_t PhotonTransformViewCustom::ChooseTarget() const {
  for (std::size_t i = m_snapshots.size(); i-- > 0;) {
    if (m_snapshots[i].isReached) return std::min(i + 1, m_snapshots.size() - 1);
  }
  return m_current;
}

// Where the character should be by now on its owner's client.
Vec3 PhotonTransformViewCustom::Extrapolated(const SnapshotPlayer& target) const {
  const auto age = static_cast<float>(Clock::Now() - target.arrived);
  return target.position + target.velocity * std::min(age, m_extrapolateTime);
}

float PhotonTransformViewCustom::HorizontalShare(const SnapshotPlayer& target, Vec3 way) const {
  const float share = Clock::FrameTime() * m_interpolationSpeedXZ;
  const bool isNewest = m_current + 1 == m_snapshots.size();
  if (!m_state || !target.grounded || isNewest) return share;
  const Vec3 wayBeyond = m_snapshots[m_current + 1].position - Object().Position();
  return glm::dot(way, wayBeyond) < 0 ? share * m_changeDirectionSpeedFactor : share;
}

void PhotonTransformViewCustom::MoveTo(Vec3 goal, float share) {
  if (!m_interpEnabled) return Object().SetPosition(goal);
  const Vec3 now = Object().Position();
  Vec3 next = Lerp(now, goal, share);
  next.y = Lerp(now.y, goal.y, Clock::FrameTime() * m_interpolationSpeedY);
  Object().SetPosition(next);
}

void PhotonTransformViewCustom::Turn(const SnapshotPlayer& target) {
  const float share = Clock::FrameTime() * m_interpolationSpeedAngle;
  HorizontalLookAngle = LerpAngle(HorizontalLookAngle, target.rotation, share);
  VerticalLookAngle = LerpAngle(VerticalLookAngle, target.verticalAngle, share);
  HorizontalHeadAngle = LerpAngle(HorizontalHeadAngle, target.headAngle, share);
}

static const Registered<PhotonTransformViewCustom> registered;

}  // namespace game
