#include "game/abilities/healing/AidKit.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"

namespace game {
namespace {

int Points(float share, const AidKit::State& state) { return ToInt(share * static_cast<float>(state.most)); }

}  // namespace

bool AidKit::TryActivate() {
  const double now = Clock::Now();
  if (m_isActive || now <= m_end || now <= m_nextTick) return false;
  m_isActive = true;
  m_end = now + m_preset.secondsReplenishment;
  m_nextTick = now + m_preset.timeForPoints;
  return true;
}

int AidKit::InstantPoints(State state) const { return Points(m_preset.instantlyReplenishment, state); }

int AidKit::TotalRestorationPoints(State state) const {
  // What would be due as it ends isn't given any more.
  const float ticks = std::ceil(m_preset.secondsReplenishment / m_preset.timeForPoints) - 1;
  return InstantPoints(state) + std::max(ToInt(ticks), 0) * Points(m_preset.pointsPerTime, state);
}

bool AidKit::ShouldStartByItself(State state) const {
  const auto* automatic = m_preset.GetAbilityAid(AidKitContainer::TypeAidAbility::Auto);
  return automatic && static_cast<float>(state.points) <= automatic->percent * static_cast<float>(state.most);
}

int AidKit::Advance(State state) {
  const double now = Clock::Now();
  if (now > m_end || state.points >= state.most) m_isActive = false;
  if (!m_isActive || now <= m_nextTick) return 0;
  m_nextTick = now + m_preset.timeForPoints;
  return Points(m_preset.pointsPerTime, state);
}

}  // namespace game
