#pragma once
#include <cstdint>
#include <map>

#include "game/session/room/PhotonMessages.h"

namespace game {

struct IGamePlayerController;

// Checks the hits on one player that other clients report for their own players or, as the master, for bots. Nobody can
// hit harder, faster or from farther away than the weapon allows. Hits that come late count, too, so that a bad
// connection costs nobody a hit.
class HitLimits {
 public:
  // Whether the hit can have happened. Cuts its damage down to what the weapon can do.
  bool Admit(DamageMessage& hit, const IGamePlayerController& dealer, const IGamePlayerController& victim);
  // The damage that a hit does to a thing, like a dome: at most what the dealer's weapon can do.
  static int DamageOf(const DamageMessage& hit, const IGamePlayerController& dealer);

 private:
  std::map<std::int32_t, double> m_lastHits;  // by the dealer's network id, in the room's time
};

}  // namespace game
