#pragma once
#include <span>

#include "game/data/abilities/ActiveAbility.h"
#include "game/data/players/PlayerContainer.h"
#include "game/player/life/PlayerHealth.h"

namespace game {

// Health and armor that come back by themselves, some time after the last hit.
class Regeneration {
 public:
  struct Pace {
    // Clothes may replace the preset's values.
    Pace(const PlayerContainer& preset, std::span<const Ref<ArmorAbility>> worn);
    PlayerContainer::RegenerationSettings hp, armor;
  };
  struct Gain {
    int hp = 0, armor = 0;
  };
  // The health and armor that come back in this frame. Small amounts are gathered first, since each is told to
  // everybody in the room.
  Gain Advance(const PlayerHealth& health, const Pace& pace, float dt);

 private:
  float m_sinceHit = 0, m_sinceGain = 0;  // seconds
  float m_hp = 0, m_armor = 0;            // gathered for the next gain
};

}  // namespace game
