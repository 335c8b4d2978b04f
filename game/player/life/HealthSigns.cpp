#include "game/player/life/HealthSigns.h"

#include <utility>

#include "game/foundation/BaseGameObject.h"

namespace game {

void HealthSigns::StopRegeneration() {
  m_isRegenerationDue = true;
  BaseGameObject::Trigger(TriggerMark::StopRegeneration);
}

void HealthSigns::StartRegeneration() {
  if (std::exchange(m_isRegenerationDue, false)) BaseGameObject::Trigger(TriggerMark::StartRegeneration);
}

void HealthSigns::StartLife() {
  m_isArmorDue = true;
  StopRegeneration();
}

void HealthSigns::Update(IGamePlayerController& player, float lowHealthPercent) {
  const PlayerHealth& health = player.Health();
  const bool isNearDeath = static_cast<float>(health.hp) * 100 <= static_cast<float>(health.maxHp) * lowHealthPercent;
  if (std::exchange(m_isNearDeath, isNearDeath) != isNearDeath) {
    player.LocalPlayerNearDeathStateChanged.Raise(isNearDeath);
  }
  if (health.maxArmor > 0 && health.armor <= 0 && std::exchange(m_isArmorDue, false)) {
    BaseGameObject::Trigger(TriggerMark::NoArmor);
  }
  const bool isHurt = health.hp < health.maxHp;
  if (std::exchange(m_isFullHpDue, isHurt) && !isHurt) BaseGameObject::Trigger(TriggerMark::FullHp);
}

}  // namespace game
