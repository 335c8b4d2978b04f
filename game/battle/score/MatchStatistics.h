#pragma once
#include <string>

#include "engine/core/Event.h"
#include "game/meta/EquippedObjects.h"

namespace game {

struct KillLocalEnemy;

// Counts what this client's player does in a match, for analytics.
class MatchStatistics : public Tracked {
 public:
  MatchStatistics();
  std::string Actions() const;  // JSON
  float KillsPerDeath() const;

 private:
  struct Counters {
    int combo = 0, ability = 0, knife = 0, jump = 0, scope = 0;
  };
  void OnKill(const KillLocalEnemy& kill);
  void CountKnife(WeaponSlotType slot);

  Counters m_counters;
  int m_kills = 0, m_deaths = 0;
};

}  // namespace game
