#pragma once
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// What is under the local player's crosshair, as far as it matters to a gun.
class Crosshair {
 public:
  explicit Crosshair(IPlayerWeaponController& owner) : m_owner(owner) {}

  // Called in each frame with a gun in use. Casts one ray from the eye.
  PlayerWeaponState Look(const Ray& ray, const IWeaponController& weapon, bool isAutoShoot);

  // Whether an enemy is under the crosshair, perhaps behind a shield. Over the sky the last answer stays.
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
  double m_fixedTimeDrop = -1;  // until this time an enemy counts as aimed at, even after the ray has left
};

}  // namespace game
