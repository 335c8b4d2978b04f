#pragma once
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// What the local player looks at, as far as it matters to a gun.
class Crosshair {
 public:
  explicit Crosshair(IPlayerWeaponController& owner) : m_owner(owner) {}

  // Each frame with a gun in use: one ray from the eye.
  PlayerWeaponState Look(const Ray& ray, const IWeaponController& weapon, bool isAutoShoot);

  bool IsAimOnEnemy() const { return m_isAimOnEnemy; }  // goes on over the sky; behind its shield, too
  float Dist() const { return m_dist; }
  Ref<IGamePlayerController> LastPlayerInFocus() const { return m_lastPlayerInFocus; }
  void LoseFocus() { SetFocusState(false); }
  bool IsHighlighted() const;  // an enemy is there, or was a moment ago

 private:
  void Focus(Ref<IGamePlayerController> player);
  void SetFocusState(bool isInFocus);

  IPlayerWeaponController& m_owner;
  Ref<IGamePlayerController> m_lastPlayerInFocus;
  bool m_isInFocus = false, m_isAimOnEnemy = false, m_isOnEnemy = false;
  float m_dist = 0;
  double m_fixedTimeDrop = -1;  // until then an enemy counts that the ray has left
};

}  // namespace game
