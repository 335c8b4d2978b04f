#pragma once
#include "game/player/IPlayerMoveController.h"

namespace game {

struct SpreadSettings;

// The spread: by how many degrees the local player's next shot may stray. It grows with each shot and then settles
// again. Moving and falling add to it.
class SpreadController {
 public:
  struct Stance {
    PlayerPhysicalState state = PlayerPhysicalState::Stand;
    float moveInput = 0;  // tilt of the stick, 0 to 1
    bool isAiming = false;
  };

  float TotalSpread() const { return m_totalSpread; }
  void OnShoot(const SpreadSettings& ofWeapon, bool isAiming);
  void ResetSpread() { m_shots = {}; }  // called when the player changes weapons
  void Update(const SpreadSettings& ofWeapon, const Stance& stance, float dt);

 private:
  struct Shots {
    float spread = 0, step = 0, cooldown = 0;
    bool isFresh = false;  // there was a shot: the spread doesn't settle in the next Update
    float unsettled = 0;   // seconds for which the spread still has to settle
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
