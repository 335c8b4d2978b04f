#include "game/player/records/KillRecords.h"

#include "game/battle/IBattleModeController.h"
#include "game/battle/score/IKillsController.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Of the weapon in the killer's hands.
float Force(const IGamePlayerController& killer, bool isCritical) {
  const Ref<IPlayerWeaponController> weapons = killer.PlayerWeaponController();
  const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
  if (!weapon) return 1;
  const RagdollForces& forces = weapon->Preset().forces;
  const float force = isCritical ? forces.headForce : forces.bodyForce;
  return Approximately(force, 0) ? 1 : force;
}

}  // namespace

PlayerWasKilledEventData DescribeKill(IGamePlayerController& killer, IGamePlayerController& victim,
                                      const DamageMessage& hit) {
  const Vec3 push = Normalized(victim.Object().Position() - hit.from) * Force(killer, hit.isCritical);
  return {.Killer = killer,
          .Victim = victim,
          .KillerName = killer.NickName(),
          .VictimName = victim.NickName(),
          .WeaponSlotType = hit.slot,
          .KillData = {push, hit.isCritical},
          .DamageType = hit.type};
}

PlayerDeathEventData DescribeDeath(IGamePlayerController& victim, const PlayerWasKilledEventData& kill) {
  constexpr int SecondsToRespawnByItself = 5;
  const IGamePlayerController& killer = *kill.Killer;
  const PlayerHealth& health = killer.Health();
  PlayerDeathEventData record{.Killer = kill.Killer,
                              .Victim = victim,
                              .KillerWeapon = killer.CurrentPlayerModel()->Weapons.At(kill.WeaponSlotType),
                              .KillerName = kill.KillerName,
                              .AutoRespawnSeconds = SecondsToRespawnByItself,
                              .KillerArmor = health.armor,
                              .KillerHealth = health.hp,
                              .KillerMaxArmor = health.maxArmor,
                              .KillerMaxHealth = health.maxHp,
                              .Suicide = &killer == &victim};
  const auto mode = FindController<IBattleModeController>();
  if (mode) record.Seconds = ToInt(mode->RespawnTime(victim.CurrentPlayerModel()->Team));
  if (const auto kills = victim.KillsController()) {
    record.KillerScoreVsYou = kills->GetPlayerKills(victim, killer);
    record.YourScoreVsKiller = kills->GetPlayerKills(killer, victim);
  }
  return record;
}

}  // namespace game
