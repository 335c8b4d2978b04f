#include "game/player/life/HitLimits.h"

#include <algorithm>

#include "engine/net/NetObject.h"
#include "game/abilities/IGrenade.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/data/weapons/MeleeWeaponContainer.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/meta/PlayerModel.h"
#include "game/player/Claims.h"

namespace game {
namespace {

constexpr float Improved = 1.5f;  // upgrades and perks raise damage by less than this factor

// The limits for one kind of hit, from the server's numbers: players may send any numbers with their weapons.
struct Limits {
  int damage = 0;
  double interval = 0;             // seconds
  float reach = Physics::Endless;  // metres
  int victims = 1;                 // how many victims one shot can have
};

Limits LimitsOf(const MainWeaponModel& equipped) {
  const auto* numbers = WeaponConfigs().Find(equipped.ServerContainer.ResourceName());
  const auto* preset = dynamic_cast<const WeaponContainer*>(equipped.Preset().Get());
  if (!numbers || !preset) return {};
  const float shot = static_cast<float>(numbers->Damage() * std::max(numbers->NumBulletsPerShoot(), 1));
  const bool isFlame = preset->timeForDamage > 0;
  return {.damage = ToInt(shot * (1 + numbers->HeadshotBonus()) * Improved),
          .interval = isFlame ? preset->timeForDamage : numbers->HitSpeed(),
          .reach = isFlame ? numbers->MaxDistance() : Physics::Endless,
          .victims = isFlame ? 3 : 1};
}

Limits LimitsOf(const MeleeWeaponModel& equipped) {
  const auto* knife = dynamic_cast<const MeleeWeaponContainer*>(equipped.Preset().Get());
  return knife ? Limits{knife->damage, knife->timeAttack, knife->distanceToAttack} : Limits{};
}

Limits LimitsOfThrown(const SelectedWeaponsAndAbilities& arms, const IGamePlayerController& victim) {
  constexpr double Fastest = 0.5;
  const auto* ability = dynamic_cast<const IDamageAbility*>(arms.ActiveAbility.Preset().Get());
  return {.damage = ability ? ToInt(ability->DamageMod() * static_cast<float>(victim.Health().maxHp)) : 0,
          .interval = Fastest};
}

Limits LimitsOf(const SelectedWeaponsAndAbilities& arms, WeaponSlotType slot, const IGamePlayerController& victim) {
  if (slot == WeaponSlotType::Ability) return LimitsOfThrown(arms, victim);
  if (slot == WeaponSlotType::Melee) return LimitsOf(arms.MeleeWeapon);
  const auto index = static_cast<std::size_t>(slot);
  return index < arms.MainWeapons.size() ? LimitsOf(arms.MainWeapons[index]) : Limits{};
}

bool HurtsFriends(const DamageMessage& hit, const PlayerModel& dealer) {
  const auto preset = dealer.Weapons.ActiveAbility.Preset();
  const auto* thrown = hit.slot == WeaponSlotType::Ability ? dynamic_cast<const ThrownAbility*>(preset.Get()) : nullptr;
  const Ref<SceneObject> object = thrown ? NetObject::FindTemplate()(thrown->prefabName) : nullptr;
  const auto grenade = object ? object->Find<IGrenade>() : nullptr;
  return grenade && grenade->HurtsFriends();
}

// Whether a Lethal hit on this player may be true. It says that the player has died on the killer's client. Here it may
// still live, since healing makes copies differ; but half of its health and armor must be gone.
bool IsNearlyDead(const PlayerHealth& health) {
  return 2 * (health.hp + health.armor) <= health.maxHp + health.maxArmor;
}

}  // namespace

int HitLimits::DamageOf(const DamageMessage& hit, const IGamePlayerController& dealer) {
  const Ref<PlayerModel> model = dealer.CurrentPlayerModel();
  if (!hit.isOwnWord || !model) return hit.damage;
  return std::min(hit.damage, LimitsOf(model->Weapons, hit.slot, dealer).damage);
}

bool HitLimits::Admit(DamageMessage& hit, const IGamePlayerController& dealer, const IGamePlayerController& victim) {
  const Ref<PlayerModel> one = dealer.CurrentPlayerModel(), other = victim.CurrentPlayerModel();
  const bool isMeant = one && other && (one == other || AreOpponents(*one, *other) || HurtsFriends(hit, *one));
  if (!isMeant) return false;
  const std::int32_t id = dealer.View()->netId;
  const bool isKilling = hit.damage == DamageMessage::Lethal && hit.botId.empty();  // bots' hits are never Lethal
  if (isKilling) {
    const auto last = m_lastHits.find(id);
    return last != m_lastHits.end() && hit.time - last->second < Late && IsNearlyDead(victim.Health());
  }
  if (hit.isOwnWord) {
    const Limits limits = LimitsOf(one->Weapons, hit.slot, victim);
    const float distance = glm::distance(dealer.Object().Position(), victim.Object().Position());
    if (limits.damage == 0 || distance > limits.reach + Displacement) return false;
    if (limits.victims > 1 && !AdmitHit(dealer, hit.slot, hit.time, limits.interval, victim.View()->netId))
      return false;
    if (!AdmitHit(dealer, hit.slot, hit.time, limits.interval / limits.victims)) return false;
    hit.damage = std::min(hit.damage, limits.damage);
  }
  m_lastHits[id] = hit.time;
  return true;
}

}  // namespace game
