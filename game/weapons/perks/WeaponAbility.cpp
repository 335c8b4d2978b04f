#include "game/weapons/perks/WeaponAbility.h"

#include <algorithm>
#include <functional>

#include "engine/core/Engine.h"
#include "game/abilities/IPeriodicEffects.h"
#include "game/data/weapons/WeaponAbilityCollection.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IGamePlayerController.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/IWeaponController.h"

namespace game {
namespace {

int Percent(float percent, int of) { return RoundHalfEven(percent * static_cast<float>(of) * 0.01f); }

struct AddEffect final : WeaponAbility {
  WeaponAbilityEffect effectToAdd = WeaponAbilityEffect::None;

  // Only direct hits add the effect: burning doesn't set the victim on fire again.
  void OnDamageTo(IGamePlayerController& victim, const DamageMessage& hit) override {
    const auto effects = victim.Object().Find<IPeriodicEffects>();
    if (effects && effectToAdd != WeaponAbilityEffect::None && hit.type == DamageType::DefaultWeapon)
      effects->AddEffectWithAuthority(effectToAdd, hit);
  }
  static void Fields(auto&& field) { field(Names<&AddEffect::effectToAdd>); }
};

struct AmmoForKill final : WeaponAbility {
  int ammoCount = 0;

  void OnKill(DamageType type) override {
    if (type == DamageType::DefaultWeapon) weapon->TryChangeAmmo(ammoCount);
  }
  static void Fields(auto&& field) { field(Names<&AmmoForKill::ammoCount>); }
};

struct DamageByHealthBoost final : WeaponAbility {
  float healthPersent = 0.1f, damageModifer = 0.1f;

  int ModifyDamage(IGamePlayerController&, int damage, float) override {
    const PlayerHealth& health = player->Health();
    const float share = static_cast<float>(health.hp) / static_cast<float>(health.maxHp);
    return share > healthPersent * 0.01f ? 0 : Percent(damageModifer, damage);
  }
  static void Fields(auto&& field) {
    field(Names<&DamageByHealthBoost::healthPersent, &DamageByHealthBoost::damageModifer>);
  }
};

// Adds damage for a while, once enough hits have followed each other quickly.
struct DamageByHitBoost final : WeaponAbility {
  float effectTime = 3, hitTimeThreshold = 0.5f, damageModifer = 0.1f;
  int hitCount = 3;

  void OnEnemyHit() override {
    m_hits = Clock::Now() < m_nextHitUntil ? m_hits + 1 : 1;
    m_nextHitUntil = Clock::Now() + hitTimeThreshold;
    if (m_hits > hitCount) m_endTime = Clock::Now() + effectTime;
  }
  int ModifyDamage(IGamePlayerController&, int damage, float) override {
    return Clock::Now() > m_endTime ? 0 : Percent(damageModifer, damage);
  }
  void Reset() override {
    m_hits = 0;
    m_nextHitUntil = m_endTime = 0;
  }
  static void Fields(auto&& field) {
    field(Names<&DamageByHitBoost::effectTime, &DamageByHitBoost::hitCount, &DamageByHitBoost::hitTimeThreshold,
                &DamageByHitBoost::damageModifer>);
  }

 private:
  int m_hits = 0;
  double m_nextHitUntil = 0, m_endTime = 0;
};

struct DamagePersistentBoost final : WeaponAbility {
  float healthDamageModifer = 0.1f, armorDamageModifer = 0.1f;

  int ModifyDamage(IGamePlayerController& victim, int damage, float) override {
    return Percent(victim.Health().armor > 0 ? armorDamageModifer : healthDamageModifer, damage);
  }
  static void Fields(auto&& field) {
    field(Names<&DamagePersistentBoost::healthDamageModifer, &DamagePersistentBoost::armorDamageModifer>);
  }
};

struct ReduceDamageOnShortRange final : WeaponAbility {
  float maxPenaltyPercent = 50;
  float minPenaltyDistance = 5;   // metres up to which the whole penalty counts
  float maxPenaltyDistance = 15;  // metres from which on there is no penalty

  int ModifyDamage(IGamePlayerController&, int damage, float distance) override {
    return -Percent(maxPenaltyPercent * InverseLerp(maxPenaltyDistance, minPenaltyDistance, distance), damage);
  }
  static void Fields(auto&& field) {
    field(Names<&ReduceDamageOnShortRange::maxPenaltyPercent, &ReduceDamageOnShortRange::minPenaltyDistance,
                &ReduceDamageOnShortRange::maxPenaltyDistance>);
  }
};

struct ReloadSpeedUpAfterKill final : WeaponAbility {
  float effectTime = 0, reloadSpeedModifer = 0;

  void OnKill(DamageType type) override {
    if (type == DamageType::DefaultWeapon) m_endTime = Clock::Now() + effectTime;
  }
  float ModifyReloadSpeed(float seconds) override {
    return Clock::Now() > m_endTime ? 0 : -reloadSpeedModifer * seconds * 0.01f;
  }
  void Reset() override { m_endTime = 0; }
  static void Fields(auto&& field) {
    field(Names<&ReloadSpeedUpAfterKill::effectTime, &ReloadSpeedUpAfterKill::reloadSpeedModifer>);
  }

 private:
  double m_endTime = 0;
};

// Lets the gun fire faster with each shot of a series.
struct ShootSpeedByTime final : WeaponAbility {
  float paramChange = 0.05f, maxChange = 0.5f, downTime = 1;

  float ModifyHitSpeed(float secondsBetweenShots) override {
    if (Clock::Now() > m_resetTime) Reset();
    m_change = std::min(m_change + paramChange, maxChange);
    m_resetTime = Clock::Now() + downTime;
    return -m_change * secondsBetweenShots;
  }
  void Reset() override {
    m_change = 0;
    m_resetTime = 0;
  }
  static void Fields(auto&& field) {
    field(Names<&ShootSpeedByTime::paramChange, &ShootSpeedByTime::maxChange, &ShootSpeedByTime::downTime>);
  }

 private:
  float m_change = 0;
  double m_resetTime = 0;
};

struct Vampiric final : WeaponAbility {
  float damageToHealthPersent = 10;

  int ModifyDamage(IGamePlayerController&, int damage, float) override {
    const bool isHurt = player->Health().hp < player->Health().maxHp;
    player->AddHealthAndArmor(isHurt ? Percent(damageToHealthPersent, damage) : 0, 0);
    return 0;
  }
  static void Fields(auto&& field) { field(Names<&Vampiric::damageToHealthPersent>); }
};

using Create = std::unique_ptr<WeaponAbility> (*)(std::string_view json);
template <class T> constexpr std::pair<std::string_view, Create> Kind{
    NameOf<T>(), [](std::string_view json) -> std::unique_ptr<WeaponAbility> {
      auto ability = std::make_unique<T>();  // filled twice: each class lists only its own fields
      return ReadJson<WeaponAbility>(json, *ability) && ReadJson(json, *ability) ? std::move(ability) : nullptr;
    }};
constexpr std::pair<std::string_view, Create> Kinds[] = {Kind<AddEffect>,
                                                         Kind<AmmoForKill>,
                                                         Kind<DamageByHealthBoost>,
                                                         Kind<DamageByHitBoost>,
                                                         Kind<DamagePersistentBoost>,
                                                         Kind<ReduceDamageOnShortRange>,
                                                         Kind<ReloadSpeedUpAfterKill>,
                                                         Kind<ShootSpeedByTime>,
                                                         Kind<Vampiric>};

// "Weapons.AbilitySystem.Vampiric, Module" becomes "Vampiric".
std::string_view ClassName(std::string_view type) {
  type = type.substr(0, type.find(','));
  return type.substr(type.rfind('.') + 1);
}

}  // namespace

std::vector<std::unique_ptr<WeaponAbility>> ReadAbilities(const WeaponAbilityCollection& collection) {
  std::vector<std::unique_ptr<WeaponAbility>> abilities;
  for (const auto& [type, json] : collection.abilitiesJsonCollection) {
    const auto kind = std::ranges::find(Kinds, ClassName(type), &std::pair<std::string_view, Create>::first);
    if (kind == std::end(Kinds)) {
      CinderLog::LogError("Unable to find type {0}", type);
    } else if (auto ability = kind->second(json)) {
      abilities.push_back(std::move(ability));
    }
  }
  return abilities;
}

std::vector<std::unique_ptr<WeaponAbility>> CreateAbilities(Ref<WeaponAbilityCollection> collection,
                                                            IGamePlayerController& player, IWeaponController& weapon) {
  std::vector<std::unique_ptr<WeaponAbility>> abilities;
  if (collection) abilities = ReadAbilities(*collection);
  std::erase_if(abilities, [](const auto& ability) { return !ability->enabled; });
  for (const auto& ability : abilities) {
    ability->player = player;
    ability->weapon = weapon;
  }
  return abilities;
}

static const Registered<WeaponAbilityCollection> registered;

}  // namespace game
