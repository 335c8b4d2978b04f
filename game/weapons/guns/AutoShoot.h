#pragma once
#include <limits>
#include <optional>

#include "game/foundation/Game.h"

namespace game {

struct WeaponContainer;

// Lets a gun fire by itself while the crosshair rests on an enemy. Times are those of the game's clock.
class AutoShoot {
 public:
  struct Sight {
    bool isOnEnemy = false;  // an enemy is under the crosshair
    bool isInRange = false;  // there is a target that the gun may shoot at
    bool isInZone = false;   // the crosshair is still near the target
    bool isAllowed = false;  // a gun that fires by itself may do so now
  };
  struct Gun {
    double now = 0, lastShot = 0;
    float secondsBetweenShots = 0;
    bool isReady = false;         // ready to fire, with a ShootingMode that lets it fire by itself
    bool isThroughScope = false;  // aims through a scope, whose marks show how long the gun waits
    bool isPacedByScope = false;  // the scope makes the gun wait for secondsBetweenShots
  };
  struct Outcome {
    bool fires = false;
    std::optional<float> showCooldown;  // seconds in which the scope's marks close in
    std::optional<float> hideCooldown;  // seconds in which the scope's marks open again
  };
  Outcome Update(const Sight& sight, const Gun& gun, const WeaponContainer& preset);
  bool IsEngaged() const { return m_state != State::None; }
  void Disengage() { *this = {}; }

 private:
  enum class State { None, NotActivated, WaitingForAttack, Attacking };
  static constexpr double Never = std::numeric_limits<double>::infinity();

  Outcome Follow(const Sight& sight, const Gun& gun, const WeaponContainer& preset);
  Outcome LetGo(const Gun& gun, const WeaponContainer& preset);

  State m_state = State::None;
  bool m_wasOnEnemy = false;
  double m_activationTime = Never, m_attackTime = Never, m_lastShotAtEnemy = Never;
};

}  // namespace game
