#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"
#include "game/player/life/DamageType.h"

namespace game {

struct DamageMessage;
struct IGamePlayerController;
struct IWeaponController;
struct WeaponAbilityCollection;

// A perk of a gun. Each gun has its own copies, which know who holds them and remember what has happened.
struct WeaponAbility {
  std::string displayName;
  bool enabled = true;
  Ref<IGamePlayerController> player;
  Ref<IWeaponController> weapon;

  virtual ~WeaponAbility() = default;
  virtual void Reset() {}  // the gun was drawn or put away

  // What it adds to the gun's own number.
  virtual int ModifyDamage(IGamePlayerController& /*victim*/, int /*damage*/, float /*distance*/) { return 0; }
  virtual float ModifyHitSpeed(float /*secondsBetweenShots*/) { return 0; }  // asked once for each shot
  virtual float ModifyReloadSpeed(float /*seconds*/) { return 0; }

  // Where the gun's owner is decided.
  virtual void OnKill(DamageType) {}
  virtual void OnEnemyHit() {}
  // Where its victim is decided, who has survived.
  virtual void OnDamageTo(IGamePlayerController& /*victim*/, const DamageMessage&) {}

  static void Fields(auto&& field) { field(Names<&WeaponAbility::displayName, &WeaponAbility::enabled>); }
};

// As designers list them. An unknown kind is left out, with an error line.
std::vector<std::unique_ptr<WeaponAbility>> ReadAbilities(const WeaponAbilityCollection& collection);
// Those that are enabled, for one gun. No collection: none.
std::vector<std::unique_ptr<WeaponAbility>> CreateAbilities(Ref<WeaponAbilityCollection> collection,
                                                            IGamePlayerController& player, IWeaponController& weapon);

}  // namespace game
