#pragma once
#include <map>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/net/Calls.h"
#include "game/battle/score/ComboController.h"
#include "game/battle/score/IKillsController.h"
#include "game/player/PlayerComponent.h"

namespace game {

class KillsController final : public PlayerComponent, public IKillsController, public NetCalls {
 public:
  void AddDamagePlayer(IGamePlayerController& damager, float share) override;
  void AddPlayerKillInfo(IGamePlayerController& killer, IGamePlayerController& target) override;
  int GetPlayerKills(const IGamePlayerController& killer, const IGamePlayerController& target) const override;
  void SendKill(const PlayerWasKilledEventData& kill, int damage) override;
  void AnnounceCapture() { Announce(m_combos.ForCapture()); }  // the points are the team's

  Routine InitializationImpl() override;
  void ListCalls(Calls& calls) override;

 private:
  struct Life {
    std::unordered_map<Ref<IGamePlayerController>, std::vector<RecordedHit>> hitsBy;  // oldest first
    std::vector<double> killTimes;
    int kills = 0;
  };

  Ref<IGamePlayerController> Me() const;
  std::vector<AssistData> FindAssistants(const Ref<IGamePlayerController>& killer) const;
  std::uint8_t AttackBits(const PlayerWasKilledEventData& kill) const;

  void KillPlayerRPC(const Bytes& bytes, const Caller& caller);
  void CreditKill(const PlayerKilledData& report);
  void CreditAssist(const PlayerKilledData& report);
  void Announce(const std::vector<ComboInfo>& combos);

  ComboController m_combos;
  Life m_life;
  std::map<std::int32_t, int> m_dominationKills;                     // by the victim's network id, in the whole battle
  std::int32_t m_lastKiller = 0;                                     // network id; until it has been paid back
  std::map<std::pair<std::int32_t, std::int32_t>, int> m_killsInfo;  // by killer and target
};

}  // namespace game
