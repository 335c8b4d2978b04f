#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/net/NetObject.h"
#include "game/battle/Objectives.h"
#include "game/battle/objectives/Influence.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Renderer;
}

namespace game {

// A place that a team takes by standing there alone, and that brings points for as long as it is theirs. The master's
// copy decides.
class ControlPoint final : public BaseGameObject, public IControlPoint, public NetState {
 public:
  bool IsOwnedBy(const PlayerModel& player) const override;
  bool IsInfluenceChanging() const override { return m_influence.value > 0 && m_influence.value < 1; }
  bool HasConflictsInZone() const override { return m_crowd.HasConflict(); }
  bool IsInside(Vec3 position) const override { return glm::distance(position, Position()) <= m_zoneRadius; }
  Vec3 RandomPositionInside(float scale) const override;

  Vec3 Position() const override { return Object().Position() + m_pointOffset; }
  Team CurrentOwner() const override { return m_owner; }
  Team CurrentInfluenceTeam() const override { return m_influence.team; }
  float InfluenceValue() const override { return m_influence.value; }
  const ZoneCrowd& Crowd() const override { return m_crowd; }

  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    using T = ControlPoint;
    field(Names<&T::m_container, &T::m_zoneRadius, &T::m_playersInZoneUpdateInterval, &T::m_pointOffset,
                &T::m_zoneSceneRenderer>);
  }

 private:
  void Capture();  // one frame of it
  void GivePoints();
  void Change(const Influence& influence, Team owner);
  void ShowOwner();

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
  std::vector<Ref<IControlPoint>> ControlPoints() const override;  // those of the battle's mode

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&ControlPointCollection::m_controlPoints>); }

 private:
  std::vector<Ref<ControlPoint>> m_controlPoints;
};

}  // namespace game
