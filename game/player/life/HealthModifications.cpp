#include "game/player/life/HealthModifications.h"

#include <algorithm>

namespace game {

std::optional<int> HealthModifications::Validate(int amount, double time, bool isDead, double mostLate) {
  constexpr std::size_t Most = 10;
  const auto later = std::ranges::find_if(m_all, [time](const auto& other) { return other.time >= time; });
  int delayed = 0;
  if (later != m_all.end()) {
    if (later->time - mostLate >= time) return std::nullopt;
    // A late hit on the living, or a late heal of the dead, cancels all changes after it.
    const bool turnsIt = isDead ? amount > 0 : amount < 0;
    if (turnsIt) std::for_each(later, m_all.end(), [&](const auto& other) { delayed -= other.amount; });
  }
  m_all.insert(later, {amount, time});
  if (m_all.size() > Most) m_all.erase(m_all.begin());
  return delayed;
}

}  // namespace game
