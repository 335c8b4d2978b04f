#include "game/battle/objectives/ControlPoint.h"

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/objectives/Zone.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/records/RoomPlayerFlags.h"

namespace game {

// Only where the battle's mode has points.
void ControlPoint::OnEnable() { ControllersManager::Instance().AddController(this); }
void ControlPoint::OnDisable() { ControllersManager::Instance().RemoveController(this); }

bool ControlPoint::IsOwnedBy(const PlayerModel& player) const {
  return player.Team != Team::none && player.Team == m_crowd.Alone();
}

Vec3 ControlPoint::RandomPositionInside(float scale) const {
  const Vec2 way = Random::Shared().InDisc() * scale * m_zoneRadius;
  return Position() + Vec3(way.x, 0, way.y);
}

void ControlPoint::OnFrame() {
  if (Clock::Now() >= m_nextCount) {
    m_nextCount = Clock::Now() + m_playersInZoneUpdateInterval;
    m_crowd = WhoIsWithin(Position(), m_zoneRadius);
    ShowOwner();
    PlayerCollectionRebuilded.Raise(*this);
  }
  if (!Room::Current().IsMaster() || !IsBattleRunning()) return;
  Capture();
  GivePoints();
}

void ControlPoint::Capture() {
  if (m_crowd.HasConflict()) return;
  Influence influence = m_influence;
  influence.Affect(m_crowd.Alone(), m_owner != Team::none, *m_container, Clock::FrameTime());
  Change(influence, influence.value == 0 ? Team::none : influence.value == 1 ? influence.team : m_owner);
}

void ControlPoint::GivePoints() {
  if (m_owner == Team::none || Clock::Now() < m_nextPoints) return;
  m_nextPoints = Clock::Now() + m_container->pointRecieveRate;
  FindController<IBattleSceneController>()->AddTeamScore(m_owner, m_container->pointProfit);
}

void ControlPoint::Change(const Influence& influence, Team owner) {
  m_influence = influence;
  if (std::exchange(m_owner, owner) == owner) return;
  ShowOwner();
  OwnerChanged.Raise(*this);
}

void ControlPoint::ShowOwner() {
  const Team ours = PlayerTeamExtention::GetTeam(Room::Current().Me());
  const Color& color = m_owner == Team::none ? m_container->zoneNeutralColor
                       : m_owner == ours     ? m_container->zoneFirendControlColor
                                             : m_container->zoneEnemyControlColor;
  for (const Ref<Material>& material : m_zoneSceneRenderer->Materials()) material->Set("_Color", color);
}

void ControlPoint::WriteState(ByteWriter& to) {
  to.Put(m_influence.team);
  to.Put(m_influence.value);
  to.Put(m_owner);
}

void ControlPoint::ReadState(ByteReader& from) {
  const auto team = from.Get<Team>();
  const auto value = from.Get<float>();
  const auto owner = from.Get<Team>();
  if (from.Ok()) Change({team, value}, owner);
}

void ControlPointCollection::OnCreate() { ControllersManager::Instance().AddController(this); }

std::vector<Ref<IControlPoint>> ControlPointCollection::ControlPoints() const {
  std::vector<Ref<IControlPoint>> points;
  for (const Ref<ControlPoint>& point : m_controlPoints) {
    if (point && point->Object().IsActive()) points.push_back(point);
  }
  return points;
}

static const Registered<ControlPoint> registered;
static const Registered<ControlPointCollection> registeredCollection;

}  // namespace game
