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

// An ability of the clothes may replace the preset's settings. Its floatParameter1 is above 0 if health or armor comes
// back; floatParameter2: seconds from a hit until that begins; floatParameter3: seconds that it takes from 0 to full.
Regeneration::Pace::Pace(const PlayerContainer& preset, std::span<const Ref<ArmorAbility>> worn)
    : hp(preset.hpRegen), armor(preset.armorRegen) {
  for (const Ref<ArmorAbility>& ability : worn) {
    const PlayerContainer::RegenerationSettings settings{ability->floatParameter1 > 0, ability->floatParameter2,
                                                         ability->floatParameter3};
    if (ability->type == ArmorAbilityType::HealthRegeneration) hp = settings;
    if (ability->type == ArmorAbilityType::ArmorRegeneration) armor = settings;
  }
}

Regeneration::Gain Regeneration::Advance(const PlayerHealth& health, const Pace& pace, float dt) {
  m_hp += Due(pace.hp, m_sinceHit, health.hp, health.maxHp, dt);
  m_armor += Due(pace.armor, m_sinceHit, health.armor, health.maxArmor, dt);
  m_sinceHit += dt;
  const bool isTime = m_sinceGain >= SecondsBetweenGains && (m_hp >= 1 || m_armor >= 1);
  m_sinceGain += dt;
  if (!isTime) return {};
  const Gain gain{ToInt(m_hp), ToInt(m_armor)};
  m_hp = m_armor = m_sinceGain = 0;
  return gain;
}

}  // namespace game
