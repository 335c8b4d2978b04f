#include "game/weapons/hands/SpreadController.h"

#include <algorithm>
#include <cmath>

#include "game/data/weapons/ServerWeaponContainer.h"

namespace game {
namespace {

constexpr float INTERPOLATION_TIME = 0.2f;

}  // namespace

float SpreadController::Blend::Towards(float newTarget, float dt) {
  if (!Approximately(newTarget, target)) {
    time = 0;
    start = value;
  }
  target = newTarget;
  time += dt;
  return value = Lerp(start, target, time / INTERPOLATION_TIME);
}

void SpreadController::Shots::Settle(float dt) {
  unsettled += dt;
  if (std::exchange(isFresh, false)) return;
  const float seconds = std::exchange(unsettled, 0);
  spread = cooldown > 0 ? std::max(spread - std::abs(step) * seconds / cooldown, 0.0f) : 0;
}

void SpreadController::OnShoot(const SpreadSettings& weapon, bool isAiming) {
  m_shots.step = isAiming ? weapon.stepDownsights : weapon.step;
  m_shots.cooldown = weapon.cooldown;
  m_shots.spread = std::min(m_shots.spread + std::abs(m_shots.step), std::max(m_maxValue, 0.0f));
  m_shots.isFresh = true;
}

void SpreadController::Update(const SpreadSettings& weapon, const Stance& stance, float dt) {
  using enum PlayerPhysicalState;
  const float start = stance.isAiming ? weapon.startingValueDownsights : weapon.startingValue;
  m_maxValue = stance.isAiming ? weapon.maxValueDownsights : weapon.maxValue;

  const float moving = m_moving.Towards(stance.moveInput * (stance.state == Move ? weapon.moveModifier : start), dt);
  const float falling = m_falling.Towards(stance.state == Fall ? weapon.fallModifier : 0, dt);
  m_shots.Settle(dt);
  const float shooting = start + (m_shots.step < 0 ? -m_shots.spread : m_shots.spread);
  const float own = start < m_maxValue ? std::min(shooting, m_maxValue) : std::max(shooting, m_maxValue);
  m_totalSpread = std::clamp(moving + falling + own, 0.0f, std::max(m_maxValue, 0.0f));
}

}  // namespace game
