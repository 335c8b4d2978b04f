#pragma once
#include <span>

#include "game/data/abilities/ActiveAbility.h"
#include "game/data/players/PlayerContainer.h"
#include "game/player/life/PlayerHealth.h"

namespace game {

// What comes back by itself, some time after the last hit.
class Regeneration {
 public:
  struct Pace {
    Pace(const PlayerContainer& preset,
         std::span<const Ref<ArmorAbility>> worn);  // clothes may do more than the preset
    PlayerContainer::RegenerationSettings hp, armor;
  };
  struct Gain {
    int hp = 0, armor = 0;
  };
  // What is due in this frame. Small amounts wait for each other: everybody in the room hears of each.
  Gain Advance(const PlayerHealth& health, const Pace& pace, float dt);

 private:
  float m_sinceHit = 0, m_sinceGain = 0;  // seconds
  float m_hp = 0, m_armor = 0;            // due
};

}  // namespace game
