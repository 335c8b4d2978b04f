#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/IPointsController.h"
#include "game/foundation/events/Broadcaster.h"
#include "tests/watch/Me.h"

namespace game {

// For tests: everybody gets what he has earned, and nothing else.
class RulesWatch : public Tracked {
 public:
  RulesWatch() { Broadcaster::On<LocalPlayerBecomesDead>() += {this, &RulesWatch::OnDeath}; }

  std::vector<std::string> Faults() {
    constexpr std::uint64_t Every = 10;  // frames
    if (Clock::Frame() % Every != 0) return m_faults;
    m_faults.clear();
    const auto mode = FindController<IBattleModeController>();
    const auto room = FindController<IBattleSceneController>();
    if (!room || !mode || !mode->IsBattleInProgress()) return m_faults;
    if (std::exchange(m_room, room) != room) m_people = 0;
    WatchTable(*room);
    const GameModeType played = mode->CurrentMode();
    if (played == GameModeType::TeamDeathmatch || played == GameModeType::TeamDeathmatchTakePoint) WatchScore(*room);
    if (const auto wagon = FindController<IWagonController>()) WatchWagon(*wagon);
    return m_faults;
  }

 private:
  struct Side {
    int gained = 0;  // besides what its players have
    double held = 0, rose = 0;
  };

  void OnDeath(const LocalPlayerBecomesDead& death) {
    const Ref<IGamePlayerController> killer = death.kill.Killer, victim = death.kill.Victim;
    if (!killer || !victim) return;
    if (const auto known = m_deaths.find(victim); known != m_deaths.end()) ++known->second;
    m_hasKilledFriend |=
        killer != victim && !AreOpponents(*killer->CurrentPlayerModel(), *victim->CurrentPlayerModel());
  }

  void WatchTable(const IBattleSceneController& room) {
    if (m_hasKilledFriend) m_faults.push_back("somebody has killed one of his own side");
    const std::vector<Ref<StatPlayer>> table = room.PlayersStats();
    if (!std::ranges::is_sorted(table, std::greater(), [](const auto& row) { return row->points; }))
      m_faults.push_back("who has more points stands below others");
    for (const Ref<StatPlayer>& stat : table) {
      const Ref<IGamePlayerController> player = stat->PlayerModel ? stat->PlayerModel->Controller : nullptr;
      if (!player) continue;
      if (m_deaths.try_emplace(player, stat->deaths).first->second != stat->deaths)
        m_faults.push_back("the table tells other deaths than there were");
    }
  }

  // A team has what its players have, and what held points pay.
  void WatchScore(const IBattleSceneController& room) {
    constexpr double Pay = 8;  // seconds in which a held point pays at the latest
    const auto points = FindController<IControlPointCollection>();
    const std::size_t people = room.AllPlayerModels().size();
    const bool isOther = std::exchange(m_people, people) != people;
    for (const Team team : {Team::red, Team::blue}) {
      int gained = room.TeamScore(team);
      for (const Ref<StatPlayer>& row : room.PlayersStats()) gained -= row->Team() == team ? row->points : 0;
      Side& side = m_sides[team];
      const auto isHeld = [&](const Ref<IControlPoint>& point) { return point->CurrentOwner() == team; };
      const bool holds = points && std::ranges::any_of(points->ControlPoints(), isHeld);
      const double now = Clock::Now();
      if (isOther) side = {.gained = gained, .held = now, .rose = now};
      if (!holds) side.rose = now;
      if (holds) side.held = now;
      if (gained > side.gained && now < side.held + 1) side = {.gained = gained, .held = side.held, .rose = now};
      if (gained > side.gained) m_faults.push_back("a team gets points for nothing");
      if (now > side.rose + Pay) m_faults.push_back("a team gets nothing for what it holds");
    }
  }

  void WatchWagon(const IWagonController& wagon) {
    constexpr float Near = 8;  // metres
    constexpr double Rolling = 2;
    const auto pushes = [&](const Ref<PlayerModel>& player) {
      return player->Team == Team::blue && player->Controller && !player->Controller->IsDead() &&
             glm::distance(player->PlayerTransform->Position(), wagon.Wagon()->Position()) < Near;
    };
    const float way = wagon.DistanceRatio();
    if (std::ranges::any_of(FindController<IBattleSceneController>()->AllPlayerModels(), pushes))
      m_pushed = Clock::Now();
    if (way > std::exchange(m_way, way) && Clock::Now() > m_pushed + Rolling)
      m_faults.push_back("the wagon rolls, and nobody pushes it");
  }

  Ref<IBattleSceneController> m_room;
  std::unordered_map<Ref<IGamePlayerController>, int> m_deaths;
  std::map<Team, Side> m_sides;
  std::size_t m_people = 0;
  bool m_hasKilledFriend = false;
  float m_way = 1;
  double m_pushed = 0;
  std::vector<std::string> m_faults;
};

}  // namespace game
