#pragma once
#include "game/player/IGamePlayerController.h"

namespace game {

// Tells the local player's screen about its health.
class HealthSigns {
 public:
  void StopRegeneration();   // called after a hit or a death, and as a life begins
  void StartRegeneration();  // only the first call after a stop tells the screen
  void Update(IGamePlayerController& player, float lowHealthPercent);  // called in each frame of the player's life
  void StartLife();

 private:
  // True: the screen will be told when the armor is gone, when regeneration begins, and when the health is full again.
  bool m_isArmorDue = true, m_isRegenerationDue = true, m_isFullHpDue = false;
  bool m_isNearDeath = false;
};

}  // namespace game
