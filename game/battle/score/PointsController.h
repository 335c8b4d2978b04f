#pragma once
#include <vector>

#include "engine/net/Calls.h"
#include "engine/net/NetObject.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/ComboContainer.h"
#include "game/player/PlayerComponent.h"
#include "game/player/records/LocalPlayerData.h"

namespace game {

// The player's row in the score table. The client that controls the player counts, the others hear of it.
class PointsController final : public PlayerComponent,
                               public IPointsController,
                               public ISnapshotRestoreable,
                               public NetCalls,
                               public NetState {
 public:
  StatPlayer& StatInfo() override { return m_row; }
  void AddPoints(const std::vector<ComboInfo>& combos, Team team);  // for the team, too
  // For other deeds than kills; the team gets them, too. Only the player's own client or the master may call it, and the
  // points can't be more than kills could have brought.
  void AddPoints(int points);
  void AddStat(std::uint8_t StatPlayer::*counter);  // one more of it

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void Save(LocalPlayerSnapshot& to) const override;
  void Restore(const LocalPlayerSnapshot& from) override;
  bool OutlastsDeath() const override { return true; }
  void ListCalls(Calls& calls) override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;
  void OnDestroy() override;

  // What the master has counted in the end. States that are still under way no longer change it.
  void SetStats(std::uint8_t deaths, std::uint8_t kills, std::uint8_t assists);
  void SetPoints(std::int32_t points);

 private:
  void UpdatePoints(std::int16_t points, const Caller& caller);
  int MostPoints() const;

  StatPlayer m_row;
  bool m_isFinal = false;
};

}  // namespace game
