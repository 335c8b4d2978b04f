#include "game/battle/score/MatchStatistics.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/records/PlayerData.h"

namespace game {

MatchStatistics::MatchStatistics() {
  using enum BroadcasterEventCodes;
  IBroadcaster& bus = Bus();
  const auto count = [&](BroadcasterEventCodes code, int& counter) {
    bus.AddListener(code, {this, [&counter](EventParams) { ++counter; }});
  };
  count(LocalPlayerComboMade, m_counters.combo);
  count(ActiveAbilityUsed, m_counters.ability);
  count(LocalPlayerJumped, m_counters.jump);
  count(LocalPlayerAimed, m_counters.scope);
  count(CurrentPlayerBecomesDead, m_deaths);
  bus.AddListener(LocalDamageMessageSended,
                  {this, [this](EventParams event) { CountKnife(event.ElementAt<WeaponSlotType>(2)); }});
  bus.AddListener(LocalPlayerAssistsSomebody,
                  {this, [this](EventParams event) { CountKnife(event.Next<PlayerKilledData>().WeaponSlot); }});
  bus.AddListener(KillLocalEnemy, {this, &MatchStatistics::OnKill});
}

void MatchStatistics::OnKill(EventParams event) {
  const bool isMine = event.Next<bool>();
  if (!isMine) return;  // but a bot's of this master
  ++m_kills;
  CountKnife(event.Next<PlayerKilledData>().WeaponSlot);
}

void MatchStatistics::CountKnife(WeaponSlotType slot) { m_counters.knife += slot == WeaponSlotType::Melee; }

std::string MatchStatistics::Actions() const { return WriteJson(m_counters); }

float MatchStatistics::KillsPerDeath() const {
  return static_cast<float>(m_kills) / static_cast<float>(std::max(m_deaths, 1));
}

}  // namespace game
