#pragma once
#include "game/session/room/PhotonMessages.h"

namespace game {

enum class WeaponAbilityEffect { None = -1, Burning, Poison };

// Burning and poison on a player. A component beside the player's controller.
struct IPeriodicEffects {
  virtual ~IPeriodicEffects() = default;
  // Called by the client that controls the victim.
  virtual void AddEffectWithAuthority(WeaponAbilityEffect, const DamageMessage& hit) = 0;
};

}  // namespace game
