#pragma once
#include <limits>
#include <memory>
#include <vector>

#include "engine/net/NetObject.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/modes/ModeController.h"
#include "game/battle/score/MatchStatistics.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// One battle from its start to its end, on the room's clock. The master's copy runs it; the next master goes on from
// the state that it has received.
class BattleModeController final : public BaseGameObject,
                                   public IBattleModeController,
                                   public NetCalls,
                                   public NetState,
                                   public NetLasting {
 public:
  using Needs = Beside<NetObject>;

  GameModeType CurrentMode() const override;
  bool IsStartBattle() const override { return m_match.isStarted; }
  bool IsEndBattle() const override { return m_match.isEnded; }
  int SecondsToStart() const override { return m_match.secondsToStart; }
  float TimeToEnd() const override;
  int MaxPoints() const override { return m_rules->Parameters().MaxScore; }
  float RespawnTime(Team team) const override { return m_rules->RespawnTime(team); }
  bool IsFirstKill() const override { return m_match.isFirstKill; }
  void SetFirstKill() override { m_match.isFirstKill = true; }
  bool IsBotsSpawned() const override { return m_match.isBotsSpawned; }
  void SetBotsSpawned() override { m_match.isBotsSpawned = true; }

  void OnTimeReset();                                   // the master calls it: the battle's time is up at once
  void EndBattle(std::int16_t blue, std::int16_t red);  // the master calls it on every client, with the final scores
  void ListCalls(Calls& calls) override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;
  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  static constexpr double Never = std::numeric_limits<double>::max();
  struct Match {
    bool isStarted = false, isFirstKill = false, isBotsSpawned = false;
    bool isEnded = false, hasResult = false;
    int secondsToStart = 0;
    // Times of the room's clock. A team's lead may end the battle early: then `end` is before `usualEnd`.
    double start = Never, end = Never, usualEnd = Never;
    // Times of the game's clock. `stopped` becomes Never again as the result is sent, so that it is sent only once.
    double begun = Never, stopped = Never;
  };

  Routine Begin();
  void CreateRules();
  void CountDown();
  bool IsForDevelopers() const { return game::IsForDevelopers(CurrentMode()); }
  bool IsReported() const;

  // Called on all clients but the master's.
  void EndWithoutMaster();
  bool IsOver() const;

  // Called on the master's client only.
  void TryStart();
  void StartBattle();
  void SendToSpawns();
  void TryStop();
  void TryEnd();
  void SendResult();
  void MoveEnd(double to);
  void TryCloseRoom();
  void SendRoomInfo();

  void SetClock(double end, double usualEnd);  // the first call starts the battle
  void EndTickToStart(std::int32_t player, std::int32_t spawnIndex);
  void BattleStartActive(double end);
  void TimeReset();
  void StopBattle();

  Ref<NetObject> m_view;
  Ref<IBattleSceneController> m_scene;
  std::unique_ptr<ModeController> m_rules;
  MatchStatistics m_statistics;
  Match m_match;
  std::size_t m_present = 0;  // players in the last frame; counted only before the start
  double m_waitingSince = 0;  // when the wait for another player, or for the master, began
  double m_nextInfo = 0;
};

}  // namespace game
