#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/net/NetObject.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/battle/objectives/Influence.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/records/RoomPlayerFlags.h"

namespace game {
namespace {

// A place that a team takes by standing there alone, and that brings the team points for as long as the team owns it.
// The master's copy decides.
class ControlPoint final : public BaseGameObject, public IControlPoint, public NetState {
 public:
  bool IsOwnedBy(const PlayerModel& player) const override {
    return player.Team != Team::none && player.Team == m_crowd.Alone();
  }

  bool IsInfluenceChanging() const override { return m_influence.value > 0 && m_influence.value < 1; }
  bool HasConflictsInZone() const override { return m_crowd.HasConflict(); }
  bool IsInside(Vec3 position) const override { return glm::distance(position, Position()) <= m_zoneRadius; }

  Vec3 RandomPositionInside(float scale) const override {
    const Vec2 way = Random::Shared().InDisc() * scale * m_zoneRadius;
    return Position() + Vec3(way.x, 0, way.y);
  }

  Vec3 Position() const override { return Object().Position() + m_pointOffset; }
  Team CurrentOwner() const override { return m_owner; }
  Team CurrentInfluenceTeam() const override { return m_influence.team; }
  float InfluenceValue() const override { return m_influence.value; }
  const ZoneCrowd& Crowd() const override { return m_crowd; }

  void WriteState(ByteWriter& to) override { to.Put(m_influence.team, m_influence.value, m_owner); }

  void ReadState(ByteReader& from) override {
    const auto team = from.Get<Team>();
    const auto value = from.Get<float>();
    const auto owner = from.Get<Team>();
    if (from.Ok()) Change({team, value}, owner);
  }

  // Registers here, not in OnCreate: ObjectAvailabilityController switches off points that the mode doesn't use.
  void OnEnable() override { ControllersManager::Instance().AddController(this); }

  void OnFrame() override {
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

  void OnDisable() override { ControllersManager::Instance().RemoveController(this); }
  static void Fields(auto&& field) {
    using T = ControlPoint;
    field(Names<&T::m_container, &T::m_zoneRadius, &T::m_playersInZoneUpdateInterval, &T::m_pointOffset,
                &T::m_zoneSceneRenderer>);
  }

 private:
  // Moves the capture on by one frame.
  void Capture() {
    if (m_crowd.HasConflict()) return;
    Influence influence = m_influence;
    influence.Affect(m_crowd.Alone(), m_owner != Team::none, *m_container, Clock::FrameTime());
    Change(influence, influence.value == 0 ? Team::none : influence.value == 1 ? influence.team : m_owner);
  }

  void GivePoints() {
    if (m_owner == Team::none || Clock::Now() < m_nextPoints) return;
    m_nextPoints = Clock::Now() + m_container->pointRecieveRate;
    FindController<IBattleSceneController>()->AddTeamScore(m_owner, m_container->pointProfit);
  }

  void Change(const Influence& influence, Team owner) {
    m_influence = influence;
    if (std::exchange(m_owner, owner) == owner) return;
    ShowOwner();
    OwnerChanged.Raise(*this);
  }

  void ShowOwner() {
    const Team ours = PlayerTeamExtention::GetTeam(Room::Current().Me());
    const Color& color = m_owner == Team::none ? m_container->zoneNeutralColor
                         : m_owner == ours     ? m_container->zoneFirendControlColor
                                               : m_container->zoneEnemyControlColor;
    for (const Ref<Material>& material : m_zoneSceneRenderer->Materials()) material->Set("_Color", color);
  }

  Ref<ControlPointContainer> m_container;
  float m_zoneRadius = 3, m_playersInZoneUpdateInterval = 1;  // metres; seconds
  Vec3 m_pointOffset{0};
  Ref<engine::Renderer> m_zoneSceneRenderer;

  Influence m_influence;
  Team m_owner = Team::none;
  ZoneCrowd m_crowd;
  double m_nextCount = 0, m_nextPoints = 0;
};

class ControlPointCollection final : public BaseGameObject, public IControlPointCollection {
 public:
  // Only the points that the battle's mode uses.
  std::vector<Ref<IControlPoint>> ControlPoints() const override {
    std::vector<Ref<IControlPoint>> points;
    for (const Ref<ControlPoint>& point : m_controlPoints) {
      if (point && point->Object().IsActive()) points.push_back(point);
    }
    return points;
  }

  void OnCreate() override { ControllersManager::Instance().AddController(this); }
  static void Fields(auto&& field) { field(Names<&ControlPointCollection::m_controlPoints>); }

 private:
  std::vector<Ref<ControlPoint>> m_controlPoints;
};

const Registered<ControlPoint> registered;
const Registered<ControlPointCollection> registeredCollection;

}  // namespace
}  // namespace game
