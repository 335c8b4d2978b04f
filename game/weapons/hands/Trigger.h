#pragma once
#include <cstdint>

#include "game/foundation/TheGame.h"
#include "game/weapons/hands/Crosshair.h"

namespace game {

struct IClientSettings;
struct IInputController;

enum class ShootBlocker : std::uint8_t {
  Distance = 1,
  HealAnimationRunning = 2,
  ChangingWeapon = 4
};  // bits: several can be set at once

// Turns the local player's input into shots.
class Trigger {
 public:
  Trigger(IPlayerWeaponController& owner, Ref<IInputController> input, const Crosshair& crosshair)
      : m_owner(owner), m_input(input), m_crosshair(crosshair) {}

  void SetShootBlocker(ShootBlocker blocker, bool value);
  bool ShootBlocked() const { return m_shootBlockers != 0; }
  // Whether the gun is ready in the hands, however far its target is.
  bool HasGun() const { return (m_shootBlockers & ~int(ShootBlocker::Distance)) == 0; }
  void Release();  // stops firing, whatever the finger does
  void Reset();    // also removes all blockers

  void FiringHandler(bool isClick, bool isPress, const Ray& ray);
  // Called in each frame with a gun in use. Sets the question's isActiveShoot.
  void Update(ShootQuestion question);

 private:
  bool IsActiveShoot() const;
  void ShootViaTap(IWeaponController& weapon, const Ray& ray);
  void TellHit() const;  // tells that the player under the crosshair was hit

  IPlayerWeaponController& m_owner;
  const Ref<IInputController> m_input;
  const Crosshair& m_crosshair;
  LazyInjection<IClientSettings> m_settings;
  std::uint8_t m_shootBlockers = 0;
  bool m_fireButtonPressed = false;
  float m_touchTime = 0;  // seconds since a finger began to turn the view
  bool m_touchingScreen = false, m_shootingViaTap = false;
};

}  // namespace game
