#pragma once
#include <cstdint>
#include <map>

#include "game/session/room/PhotonMessages.h"

namespace game {

struct IGamePlayerController;

// Limits what other clients may say that their players, or the master's bots, have done to one player: as much as their
// weapons can do, as fast, and from as far. Hits may come late, so that a bad connection costs nobody a hit.
class HitLimits {
 public:
  // Whether the hit can have happened. Cuts its damage down to what the weapon can do.
  bool Admit(DamageMessage& hit, const IGamePlayerController& dealer, const IGamePlayerController& victim);
  // The damage to a thing that was hit, also cut down to what the weapon can do.
  static int DamageOf(const DamageMessage& hit, const IGamePlayerController& dealer);

 private:
  std::map<std::int32_t, double> m_lastHits;  // by the dealer's network id, in the room's time
};

}  // namespace game
