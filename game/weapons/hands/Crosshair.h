#pragma once
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// What is under the local player's crosshair, as far as it matters to a gun.
class Crosshair {
 public:
  explicit Crosshair(IPlayerWeaponController& owner) : m_owner(owner) {}

  // Called in each frame with a gun in use. Casts one ray from the eye.
  PlayerWeaponState Look(const Ray& ray, const IWeaponController& weapon, bool isAutoShoot);

  // True also if a shield is before the enemy. Keeps the last answer while the crosshair is on the sky.
  bool IsAimOnEnemy() const { return m_isAimOnEnemy; }
  float Dist() const { return m_dist; }
  Ref<IGamePlayerController> LastPlayerInFocus() const { return m_lastPlayerInFocus; }
  void LoseFocus() { SetFocusState(false); }
  bool IsHighlighted() const;  // an enemy is under the crosshair, or was a moment ago

 private:
  void Focus(Ref<IGamePlayerController> player);
  void SetFocusState(bool isInFocus);

  IPlayerWeaponController& m_owner;
  Ref<IGamePlayerController> m_lastPlayerInFocus;
  bool m_isInFocus = false, m_isAimOnEnemy = false, m_isOnEnemy = false;
  float m_dist = 0;
  double m_fixedTimeDrop = -1;  // until then an enemy still counts whom the ray has left
};

}  // namespace game
