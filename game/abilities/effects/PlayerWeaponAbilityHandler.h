#pragma once
#include <map>

#include "game/abilities/effects/PlayerEffectDataContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"

namespace game {

// Burning and poison on one player. They run where that player is decided, and hurt in the name of whoever hit it; what
// it wears makes them shorter and weaker.
class PlayerWeaponAbilityHandler final : public BaseGameObject, public IPeriodicEffects {
 public:
  void AddEffectWithAuthority(WeaponAbilityEffect, const DamageMessage& hit) override;

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&PlayerWeaponAbilityHandler::m_effectsData>); }

 private:
  struct AbilityEffectBuffs {  // shares
    float lifetime = 1, damage = 1;
  };
  struct PeriodicDamageEffect {
    const EffectDataContainer* data = nullptr;
    DamageMessage hit;         // that began it
    double end = 0, next = 0;  // game time; the latter of the next tick
  };

  AbilityEffectBuffs BuffsOf(WeaponAbilityEffect) const;
  bool GoesOn(PeriodicDamageEffect&) const;
  void Hurt(const PeriodicDamageEffect&) const;

  Ref<PlayerEffectDataContainer> m_effectsData;
  Ref<IGamePlayerController> m_player;
  std::map<WeaponAbilityEffect, PeriodicDamageEffect> m_currentEffects;  // those that run
};

}  // namespace game
