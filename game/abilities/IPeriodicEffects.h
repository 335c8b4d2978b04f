#pragma once
#include "game/session/room/PhotonMessages.h"

namespace game {

enum class WeaponAbilityEffect { None = -1, Burning, Poison };

// Beside a player's controller.
struct IPeriodicEffects {
  virtual ~IPeriodicEffects() = default;
  virtual void AddEffectWithAuthority(WeaponAbilityEffect,
                                      const DamageMessage& hit) = 0;  // where the victim is decided
};

}  // namespace game
