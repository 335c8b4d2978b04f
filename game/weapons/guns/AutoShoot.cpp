#include "game/weapons/guns/AutoShoot.h"

#include <utility>

#include "game/data/weapons/WeaponContainer.h"

namespace game {

AutoShoot::Outcome AutoShoot::Update(const Sight& sight, const Gun& gun, const WeaponContainer& preset) {
  const bool wasOnEnemy = std::exchange(m_wasOnEnemy, sight.isOnEnemy);
  if (sight.isOnEnemy && sight.isAllowed) {
    if (!wasOnEnemy || !IsEngaged()) {
      *this = {};
      m_wasOnEnemy = true;
      m_state = State::NotActivated;
      m_activationTime = gun.now + preset.autoShootStartDelay;
    }
    return Follow(sight, gun, preset);
  }
  if (!IsEngaged()) return {};
  const bool isLate = gun.now - m_lastShotAtEnemy > preset.zoneLifetime;
  if (!sight.isInZone || isLate) return LetGo(gun, preset);
  return {.fires = gun.isReady};
}

AutoShoot::Outcome AutoShoot::Follow(const Sight& sight, const Gun& gun, const WeaponContainer& preset) {
  Outcome outcome;
  if (m_state == State::NotActivated && gun.now > m_activationTime) {
    const float delay = gun.isPacedByScope ? gun.secondsBetweenShots : preset.autoShootDelay;
    m_attackTime = gun.now + delay;
    m_state = State::WaitingForAttack;
    if (gun.isThroughScope) outcome.showCooldown = delay;
  } else if (m_state == State::WaitingForAttack) {
    if (gun.now > m_attackTime && (sight.isInRange || !preset.isOnlyShootDelay)) m_state = State::Attacking;
  } else if (m_state == State::Attacking) {
    const float aimingTime = gun.secondsBetweenShots * preset.sniperAimingRatio;
    if (gun.isPacedByScope && gun.now - gun.lastShot > aimingTime)
      outcome.showCooldown = gun.secondsBetweenShots - aimingTime;
    if (!gun.isReady) return outcome;
    m_lastShotAtEnemy = gun.now;
    if (gun.isPacedByScope) outcome.hideCooldown = aimingTime;
    outcome.fires = true;
  }
  return outcome;
}

// The crosshair has left the enemy. A gun that still waits for its first shot fires it once the wait is over.
AutoShoot::Outcome AutoShoot::LetGo(const Gun& gun, const WeaponContainer& preset) {
  Outcome outcome;
  if (m_state == State::WaitingForAttack) {
    outcome.fires = gun.now > m_attackTime && gun.isReady;
    if (outcome.fires) Disengage();
  } else {
    Disengage();
  }
  if (!outcome.fires && gun.isPacedByScope)
    outcome.hideCooldown = gun.secondsBetweenShots * preset.sniperAimingResetMultipler;
  return outcome;
}

}  // namespace game
