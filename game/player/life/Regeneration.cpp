#include "game/player/life/Regeneration.h"

namespace game {
namespace {

constexpr float SecondsBetweenGains = 0.2f;

float Due(const PlayerContainer::RegenerationSettings& settings, float sinceHit, int now, int most, float dt) {
  if (!settings.active || sinceHit < settings.penaltyTime || now >= most) return 0;
  return settings.regenTime > Epsilon ? static_cast<float>(most) * dt / settings.regenTime
                                      : static_cast<float>(most - now);
}

}  // namespace

Regeneration::Gain Regeneration::Advance(const PlayerHealth& health, const PlayerContainer& preset, float dt) {
  m_hp += Due(preset.hpRegen, m_sinceHit, health.hp, health.maxHp, dt);
  m_armor += Due(preset.armorRegen, m_sinceHit, health.armor, health.maxArmor, dt);
  m_sinceHit += dt;
  const bool isTime = m_sinceGain >= SecondsBetweenGains && (m_hp >= 1 || m_armor >= 1);
  m_sinceGain += dt;
  if (!isTime) return {};
  const Gain gain{ToInt(m_hp), ToInt(m_armor)};
  m_hp = m_armor = m_sinceGain = 0;
  return gain;
}

}  // namespace game
