#pragma once
#include <cstdint>
#include <map>

#include "game/session/room/PhotonMessages.h"

namespace game {

struct IGamePlayerController;

// What others may say that they, or the master's bots, have done to one player: as much as their weapons can do, as fast,
// and from as far. There is room for what comes late, so that a bad connection costs nobody a hit.
class HitLimits {
 public:
  // Whether it can have happened. What is harder than the weapon hits is cut down to what that can do.
  bool Admit(DamageMessage& hit, const IGamePlayerController& dealer, const IGamePlayerController& victim);
  // Of a thing that was hit: as much as the weapon can do.
  static int DamageOf(const DamageMessage& hit, const IGamePlayerController& dealer);

 private:
  std::map<std::int32_t, double> m_lastHits;  // by the dealer's network id, in the room's time
};

}  // namespace game
