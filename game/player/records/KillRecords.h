#pragma once
#include "game/player/PlayerEvents.h"
#include "game/session/room/PhotonMessages.h"

namespace game {

// Whoever stands where somebody dies sees this of it, with the push that the body gets.
PlayerWasKilledEventData DescribeKill(IGamePlayerController& killer, IGamePlayerController& victim,
                                      const DamageMessage& hit);
PlayerDeathEventData DescribeDeath(IGamePlayerController& victim, const PlayerWasKilledEventData& kill);

}  // namespace game
