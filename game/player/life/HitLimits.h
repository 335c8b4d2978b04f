#pragma once
#include <vector>

#include "game/session/room/PhotonMessages.h"

namespace game {

struct IGamePlayerController;

// What others may say that they, or the master's bots, have done to one player: as much as their weapons can do, as fast,
// and from as far. There is room for what comes late, so that a bad connection costs nobody a hit.
class HitLimits {
 public:
  // Whether it can have happened. A hit that is harder than the weapon counts for as much as that can do.
  bool Admit(DamageMessage& hit, const IGamePlayerController& dealer, const IGamePlayerController& victim);
  // Of a thing that was hit: as much as the weapon can do.
  static int DamageOf(const DamageMessage& hit, const IGamePlayerController& dealer);

 private:
  struct Series {         // of hits by one player or bot with one weapon
    std::int32_t dealer;  // network id
    WeaponSlotType slot;
    double last = 0, due = 0;  // the last one, and when the weapon would be ready for another; in the room's time
  };
  Series& Of(std::int32_t dealer, WeaponSlotType slot);
  bool HasJustHit(std::int32_t dealer, double now) const;

  std::vector<Series> m_series;
};

}  // namespace game
