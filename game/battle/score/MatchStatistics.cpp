#include "game/battle/score/MatchStatistics.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Bus.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerEvents.h"

namespace game {

MatchStatistics::MatchStatistics() {
  const auto countUp = [](int& counter) { return [&counter] { ++counter; }; };
  Bus::On<CombosMade>() += {this, countUp(m_counters.combo)};
  Bus::On<AbilityUsed>() += {this, countUp(m_counters.ability)};
  Bus::On<Jumped>() += {this, countUp(m_counters.jump)};
  Bus::On<AimTaken>() += {this, countUp(m_counters.scope)};
  Bus::On<PlayerDied>() +=
      {this, [this](const PlayerDied& death) { m_deaths += death.kill.Victim->IsCurrentPlayer(); }};
  Bus::On<DamageDealt>() += {this, [this](const DamageDealt& hit) { CountKnife(hit.slot); }};
  Bus::On<KillAssisted>() += {this, [this](const KillAssisted& kill) { CountKnife(kill.report.WeaponSlot); }};
  Bus::On<EnemyKilled>() += {this, &MatchStatistics::OnKill};
}

void MatchStatistics::OnKill(const EnemyKilled& kill) {
  if (!kill.isMine) return;  // but a bot's of this master
  ++m_kills;
  CountKnife(kill.report.WeaponSlot);
}

void MatchStatistics::CountKnife(WeaponSlotType slot) { m_counters.knife += slot == WeaponSlotType::Melee; }

std::string MatchStatistics::Actions() const { return WriteJson(m_counters); }

float MatchStatistics::KillsPerDeath() const {
  return static_cast<float>(m_kills) / static_cast<float>(std::max(m_deaths, 1));
}

}  // namespace game
