#pragma once
#include <algorithm>
#include <map>
#include <unordered_map>
#include <vector>

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/IPointsController.h"
#include "game/foundation/events/Broadcaster.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: everybody gets what they have earned, and nothing else.
class RulesWatch final : public Watch {
 public:
  RulesWatch() {
    Broadcaster::On<LocalPlayerBecomesDead>() += {this, &RulesWatch::OnDeath};
    Broadcaster::On<LocalPlayerComboMade>() += {this, &RulesWatch::OnPraise};
  }

 private:
  void Look() override {
    const auto mode = FindController<IBattleModeController>();
    const auto room = FindController<IBattleSceneController>();
    if (!room || !mode || !mode->IsBattleInProgress()) return;
    WatchTable(*room);
    const GameModeType played = mode->CurrentMode();
    if (played == GameModeType::TeamDeathmatch || played == GameModeType::TeamDeathmatchTakePoint) WatchScore(*room);
    if (const auto wagon = FindController<IWagonController>()) WatchWagon(*wagon);
  }

  struct Side {
    int gained = 0;          // what the team has besides its players' points
    double since = 0;        // when `gained` last changed
    bool isSettled = false;  // `gained` has stayed the same so long that no points are under way
    double held = 0, rose = 0;
  };

  struct Deaths {
    int count = 0;
    double since = 0;        // when this client first saw the player
    bool isSettled = false;  // `count` has taken over the table's number, and counts on from there
  };

  void OnDeath(const LocalPlayerBecomesDead& death) {
    const Ref<IGamePlayerController> killer = death.kill.Killer, victim = death.kill.Victim;
    if (!killer || !victim) return;
    if (const auto known = m_deaths.find(victim); known != m_deaths.end()) ++known->second.count;
    const Ref<PlayerModel> one = killer->CurrentPlayerModel(), other = victim->CurrentPlayerModel();
    if (killer != victim && one && other && !AreOpponents(*one, *other))
      Tell(0, "{0} has killed {1}, who is on his side", killer->NickName(), victim->NickName());
  }

  void OnPraise(const LocalPlayerComboMade& made) {
    const auto points = FindController<IControlPointCollection>();
    const Ref<PlayerModel> me = FindController<IBattleSceneController>()->MyPlayer();
    const auto hasTaken = [&](const Ref<IControlPoint>& point) {
      return point->Crowd().hasLocalPlayer && point->CurrentOwner() == me->Team;
    };
    if (std::ranges::count(made.combos, ComboType::Capture, &ComboInfo::trigger) > 0 &&
        (!points || std::ranges::none_of(points->ControlPoints(), hasTaken)))
      Tell(0, "one is praised for a point that one hasn't taken");
  }

  void WatchTable(const IBattleSceneController& room) {
    const std::vector<Ref<StatPlayer>> table = room.PlayersStats();
    if (!std::ranges::is_sorted(table, std::greater(), [](const auto& row) { return row->points; }))
      Tell(Patience, "who has more points stands below others");
    // Once somebody has left, reports of the deaths that they caused name no killer, and OnDeath leaves them out. So
    // all deaths are counted anew.
    if (std::exchange(m_present, table.size()) > table.size()) m_deaths.clear();
    for (const Ref<StatPlayer>& stat : table) {
      const Ref<IGamePlayerController> player = stat->PlayerModel ? stat->PlayerModel->Controller : nullptr;
      if (!player) continue;
      Deaths& deaths = m_deaths.try_emplace(player, Deaths{.since = Clock::Now()}).first->second;
      // Two messages tell of a death: the player's call, and the player's state, which also has the table's numbers.
      // Either may come first, and the other one may be missing.
      const bool lives = !player->IsDead() && player->Health().hp > 0;
      if (!deaths.isSettled) {
        deaths.count = stat->deaths;
        deaths.isSettled = Clock::Now() > deaths.since + Patience && lives;
      }
      if (lives && deaths.count != stat->deaths)
        Tell(Patience, "the table tells other deaths of {0} than there were", player->NickName());
    }
  }

  // A team's score has to be the sum of its players' points and of its pay for holding control points.
  void WatchScore(const IBattleSceneController& room) {
    constexpr double Pay = 8;      // seconds: a held point pays at least this often
    constexpr double Silence = 7;  // seconds until another client counts the points in place of a silent master
    const auto points = FindController<IControlPointCollection>();
    const std::vector<Ref<PlayerModel>> people = room.AllPlayerModels();
    const bool areOthers = std::exchange(m_people, people) != people;
    const double now = Clock::Now();
    for (const Team team : {Team::red, Team::blue}) {
      int gained = room.TeamScore(team);
      for (const Ref<StatPlayer>& row : room.PlayersStats()) gained -= row->Team() == team ? row->points : 0;
      Side& side = m_sides[team];
      const auto isHeld = [&](const Ref<IControlPoint>& point) { return point->CurrentOwner() == team; };
      const bool holds = points && std::ranges::any_of(points->ControlPoints(), isHeld);
      (holds ? side.held : side.rose) = now;
      const bool isPaid = gained > side.gained && now < side.held + 1;
      // The points for a kill may reach the team's score before the player's row. Until then they look like the pay of
      // a held point, so `gained` may fall again while the team holds one.
      if (areOthers || holds) side.isSettled = false;
      if (isPaid) side.rose = now;
      if (isPaid || areOthers || (!side.isSettled && gained != side.gained)) {
        side.gained = gained;
        side.since = now;
      }
      side.isSettled |= now > side.since + Silence;
      if (gained > side.gained) Tell(Patience, "{0} gets points for nothing", EnumName(team));
      // Patience, too: over a bad connection the next points may already be under way when the last ones arrive.
      if (gained < side.gained)
        Tell(Silence + Patience, "{0} doesn't get what its players have earned", EnumName(team));
      if (now > side.rose + Pay) Tell(Patience, "{0} gets nothing for what it holds", EnumName(team));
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
      Tell(Patience, "the wagon rolls, and nobody pushes it");
  }

  static constexpr double Patience = 3;  // seconds
  std::unordered_map<Ref<IGamePlayerController>, Deaths> m_deaths;
  std::size_t m_present = 0;  // rows of the score table
  std::map<Team, Side> m_sides;
  std::vector<Ref<PlayerModel>> m_people;
  float m_way = 1;
  double m_pushed = 0;
};

}  // namespace game
