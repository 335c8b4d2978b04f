#pragma once
#include "game/player/IPlayerMoveController.h"

namespace game {

struct SpreadSettings;

// How far the local player's next shot may stray, in degrees: it grows with each shot and settles again, and moving and
// falling add to it.
class SpreadController {
 public:
  struct Stance {
    PlayerPhysicalState state = PlayerPhysicalState::Stand;
    float moveInput = 0;  // tilt of the stick, 0 to 1
    bool isAiming = false;
  };

  float TotalSpread() const { return m_totalSpread; }
  void OnShoot(const SpreadSettings& ofWeapon, bool isAiming);
  void ResetSpread() { m_shots = {}; }  // called for another weapon
  void Update(const SpreadSettings& ofWeapon, const Stance& stance, float dt);

 private:
  struct Shots {
    float spread = 0, step = 0, cooldown = 0;
    bool isFresh = false;  // the last shot shows all of its spread for a frame; the next frame settles for both
    float unsettled = 0;   // seconds
    void Settle(float dt);
  };
  struct Blend {  // reaches its target within a fifth of a second
    float value = 0, start = 0, target = 0, time = 0;
    float Towards(float newTarget, float dt);
  };

  Shots m_shots;
  Blend m_moving, m_falling;
  float m_totalSpread = 0, m_maxValue = 0;
};

}  // namespace game
