#pragma once
#include "game/player/IGamePlayerController.h"

namespace game {

// Tells the local player's screen about its health.
class HealthSigns {
 public:
  void StopRegeneration();   // after a hit or a death, and in a new life
  void StartRegeneration();  // only the first call after a stop tells the screen
  void Update(IGamePlayerController& player, float lowHealthPercent);  // called in each frame of the player's life
  void StartLife();

 private:
  bool m_isArmorDue = true, m_isRegenerationDue = true, m_isFullHpDue = false;  // signs that are still to be told
  bool m_isNearDeath = false;
};

}  // namespace game
