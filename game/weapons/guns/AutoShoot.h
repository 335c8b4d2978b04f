#pragma once
#include <limits>
#include <optional>

#include "game/foundation/Game.h"

namespace game {

struct WeaponContainer;

// Lets a gun fire by itself while the crosshair rests on an enemy. Asked once a frame. Times are game time.
class AutoShoot {
 public:
  struct Sight {
    bool isOnEnemy = false;  // under the crosshair
    bool isInRange = false;  // a target that the gun may go for
    bool isInZone = false;   // the crosshair is still about there
    bool isAllowed = false;  // by what the fingers do
  };
  struct Gun {
    double now = 0, lastShot = 0;
    float secondsBetweenShots = 0;
    bool isReady = false;         // to fire, in a mode that may fire by itself
    bool isThroughScope = false;  // aims through a scope, whose bar shows how long it waits
    bool isPacedByScope = false;  // the scope's wait is secondsBetweenShots
  };
  struct Outcome {
    bool fires = false;
    std::optional<float> showCooldown, hideCooldown;  // seconds in which the scope's bar closes or opens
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
