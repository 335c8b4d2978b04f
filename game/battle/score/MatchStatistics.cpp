#include "game/battle/score/MatchStatistics.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerEvents.h"

namespace game {

MatchStatistics::MatchStatistics() {
  const auto countUp = [](int& counter) { return [&counter] { ++counter; }; };
  Broadcaster::On<LocalPlayerComboMade>() += {this, countUp(m_counters.combo)};
  Broadcaster::On<ActiveAbilityUsed>() += {this, countUp(m_counters.ability)};
  Broadcaster::On<LocalPlayerJumped>() += {this, countUp(m_counters.jump)};
  Broadcaster::On<LocalPlayerAimed>() += {this, countUp(m_counters.scope)};
  Broadcaster::On<CurrentPlayerBecomesDead>() += {this, countUp(m_deaths)};
  Broadcaster::On<LocalDamageMessageSended>() +=
      {this, [this](const LocalDamageMessageSended& hit) { CountKnife(hit.slot); }};
  Broadcaster::On<LocalPlayerAssistsSomebody>() +=
      {this, [this](const LocalPlayerAssistsSomebody& kill) { CountKnife(kill.report.WeaponSlot); }};
  Broadcaster::On<KillLocalEnemy>() += {this, &MatchStatistics::OnKill};
}

void MatchStatistics::OnKill(const KillLocalEnemy& kill) {
  if (!kill.isMine) return;  // a bot's kill
  ++m_kills;
  CountKnife(kill.report.WeaponSlot);
}

void MatchStatistics::CountKnife(WeaponSlotType slot) { m_counters.knife += slot == WeaponSlotType::Melee; }

std::string MatchStatistics::Actions() const { return WriteJson(m_counters); }

float MatchStatistics::KillsPerDeath() const {
  return static_cast<float>(m_kills) / static_cast<float>(std::max(m_deaths, 1));
}

}  // namespace game
