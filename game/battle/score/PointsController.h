#pragma once
#include <vector>

#include "engine/net/Calls.h"
#include "engine/net/NetObject.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/ComboContainer.h"
#include "game/player/PlayerComponent.h"
#include "game/player/records/LocalPlayerData.h"

namespace game {

// The player's row in the score table. The client that controls the player keeps it up to date, and tells the others.
class PointsController final : public PlayerComponent,
                               public IPointsController,
                               public ISnapshotRestoreable,
                               public NetCalls,
                               public NetState {
 public:
  StatPlayer& StatInfo() override { return m_row; }
  void AddPoints(const std::vector<ComboInfo>& combos, Team team);  // adds them to the team's score, too
  // Adds points for anything but a kill, to the team's score, too. Only the player's own client and the master may call
  // it. They don't count if the player would then have more points than kills can have brought.
  void AddPoints(int points);
  void AddStat(std::uint8_t StatPlayer::*counter);  // adds one to that counter

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void Save(LocalPlayerSnapshot& to) const override;
  void Restore(const LocalPlayerSnapshot& from) override;
  bool OutlastsDeath() const override { return true; }
  void ListCalls(Calls& calls) override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;
  void OnDestroy() override;

  // The master's final counts. States that are still under way no longer change them.
  void SetStats(std::uint8_t deaths, std::uint8_t kills, std::uint8_t assists);
  void SetPoints(std::int32_t points);

 private:
  void UpdatePoints(std::int16_t points, const Caller& caller);
  int MostPoints() const;

  StatPlayer m_row;
  bool m_isFinal = false;
};

}  // namespace game
