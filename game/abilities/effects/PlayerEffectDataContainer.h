#pragma once
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/abilities/IPeriodicEffects.h"

namespace game {

// What goes on hurting after a hit.
struct EffectDataContainer {
  WeaponAbilityEffect effectType = WeaponAbilityEffect::None;
  DamageType damageType = DamageType::EffectAll;
  float lifeTime = 0, damageRate = 0;  // seconds; the second between two ticks
  float damage = 0;                    // of a tick
  bool resetLifetime = false;          // another hit begins it anew
};

struct PlayerEffectDataContainer : Asset {
  std::vector<EffectDataContainer> effectsData;
  const EffectDataContainer* GetEffectData(WeaponAbilityEffect) const;  // null: there is none
  static void Fields(auto&& field) { field(Names<&PlayerEffectDataContainer::effectsData>); }
};

}  // namespace game
