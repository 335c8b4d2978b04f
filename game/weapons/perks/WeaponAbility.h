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

// A perk of a gun. Each gun has its own copies, which know their player, and remember what has happened.
struct WeaponAbility {
  std::string displayName;
  bool enabled = true;
  Ref<IGamePlayerController> player;
  Ref<IWeaponController> weapon;

  virtual ~WeaponAbility() = default;
  virtual void Reset() {}  // called when the gun is drawn or put away

  // What the perk adds to the gun's own number.
  virtual int ModifyDamage(IGamePlayerController& /*victim*/, int /*damage*/, float /*distance*/) { return 0; }
  virtual float ModifyHitSpeed(float /*secondsBetweenShots*/) { return 0; }  // called once for each shot
  virtual float ModifyReloadSpeed(float /*seconds*/) { return 0; }

  // Called on the client that controls the gun's owner.
  virtual void OnKill(DamageType) {}
  virtual void OnEnemyHit() {}
  // Called on the client that controls the victim, if the victim has survived.
  virtual void OnDamageTo(IGamePlayerController& /*victim*/, const DamageMessage&) {}

  static void Fields(auto&& field) { field(Names<&WeaponAbility::displayName, &WeaponAbility::enabled>); }
};

// Reads perks as designers list them. Leaves out unknown kinds, with a line in the log.
std::vector<std::unique_ptr<WeaponAbility>> ReadAbilities(const WeaponAbilityCollection& collection);
// Creates the perks that are enabled, for one gun. No collection: no perks.
std::vector<std::unique_ptr<WeaponAbility>> CreateAbilities(Ref<WeaponAbilityCollection> collection,
                                                            IGamePlayerController& player, IWeaponController& weapon);

}  // namespace game
