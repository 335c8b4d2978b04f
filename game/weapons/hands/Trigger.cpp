#include "game/weapons/hands/Trigger.h"

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/IInputController.h"

namespace game {

void Trigger::SetShootBlocker(ShootBlocker blocker, bool value) {
  const auto bit = static_cast<std::uint8_t>(blocker);
  m_shootBlockers = value ? m_shootBlockers | bit : m_shootBlockers & ~bit;
}

void Trigger::Release() {
  m_fireButtonPressed = m_shootingViaTap = false;
  if (const Ref<IWeaponController> weapon = m_owner.CurrentWeapon()) weapon->IsPressFire(false);
}

void Trigger::Reset() {
  Release();
  m_shootBlockers = 0;
}

// A held button fires as soon as the gun can; a tap before that is lost.
void Trigger::FiringHandler(bool isClick, bool isPress, const Ray& ray) {
  const Ref<IWeaponController> weapon = m_owner.CurrentWeapon();
  const bool canFire = weapon && m_owner.CurrentUseWeapon() == WeaponInternalType::Main && !ShootBlocked();
  if (isClick) {
    if (canFire && weapon->IsClickFire(ray)) Broadcaster::Raise(DealDamageToSomebody{nullptr});
    return;
  }
  m_fireButtonPressed = isPress;
  if (weapon) weapon->IsPressFire(isPress && canFire);
}

void Trigger::Update(ShootQuestion question) {
  if (ShootBlocked()) return;
  IWeaponController& weapon = *m_owner.CurrentWeapon();
  const bool isTouching = m_input->IsActiveCamFinger();
  if (!isTouching) m_touchTime = 0;
  question.isActiveShoot = IsActiveShoot();
  const bool isSteady =
      m_fireButtonPressed || m_input->GetCameraRotationSpeed() <= weapon.Preset().maxCameraSpeedForShoot;
  if (isSteady && weapon.UpdateCycle(question)) {
    TellHit();
  } else if (m_settings->Controls().AutoShoot && m_owner.IsAimOnEnemy() && !m_fireButtonPressed) {
    ShootViaTap(weapon, question.ray);
  } else {
    weapon.IsPressFire(m_fireButtonPressed);
    m_shootingViaTap = false;
  }
  if (isTouching) m_touchTime += Clock::FrameTime();
  m_touchingScreen = isTouching;
}

// With ShootOnRightSideClick a gun fires by itself only while a finger turns the view.
bool Trigger::IsActiveShoot() const {
  constexpr float settled = 0.5f;  // seconds after which a finger that began on a button counts, too
  if (!SettingsModel::Instance().CurrentConfig().ShootOnRightSideClick) return true;
  return m_input->IsActiveCamFinger() && (m_touchTime >= settled || !m_input->IsCameraFingerOverButton());
}

// While an enemy is under the crosshair, the finger that turns the view fires, too.
void Trigger::ShootViaTap(IWeaponController& weapon, const Ray& ray) {
  if (!m_input->IsActiveCamFinger()) {
    weapon.IsPressFire(false);
    m_shootingViaTap = false;
    return;
  }
  if (!m_shootingViaTap && m_input->IsCameraFingerOverButton()) return;
  m_shootingViaTap = true;
  if (m_touchingScreen) return weapon.IsPressFire(true);
  if (weapon.IsClickFire(ray)) TellHit();
}

void Trigger::TellHit() const { Broadcaster::Raise(DealDamageToSomebody{m_crosshair.LastPlayerInFocus()}); }

}  // namespace game
