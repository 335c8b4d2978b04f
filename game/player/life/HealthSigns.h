#pragma once
#include "game/player/IGamePlayerController.h"

namespace game {

// How the local player's screen learns about its health.
class HealthSigns {
 public:
  void StopRegeneration();                                             // hit, dead, or a new life
  void StartRegeneration();                                            // told once
  void Update(IGamePlayerController& player, float lowHealthPercent);  // each frame of its life
  void StartLife();

 private:
  bool m_isArmorDue = true, m_isRegenerationDue = true, m_isFullHpDue = false;  // to be told
  bool m_isNearDeath = false;
};

}  // namespace game
