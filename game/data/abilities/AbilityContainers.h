#pragma once
#include <vector>

#include "engine/assets/Curve.h"
#include "game/data/abilities/WeaponActiveAbility.h"

namespace engine {
class Material;
}

namespace game {

// One class for each active ability. Times are seconds, lengths metres; numbers that the server sends replace these.

struct GrenadeAbilityContainer : ThrownAbility, IDamageAbility {
  float radius = 0, maxRadius = 0, timeExplode = 0, damageMod = 0;
  bool throughTheWalls = false, isShowing = true;  // isShowing: within minDistance the grenade shows through walls
  float minDistance = 8, minAngle = 60;
  Color color{1, 0, 0, 1};

  float DamageMod() const override { return damageMod; }
  void UpdateModel(const CS_Ability&) override;

  static void Fields(auto&& field) {
    using T = GrenadeAbilityContainer;
    ThrownAbility::Fields(field);
    field(Names<&T::radius, &T::maxRadius, &T::timeExplode, &T::damageMod, &T::throughTheWalls, &T::isShowing,
                &T::minDistance, &T::minAngle, &T::color>);
  }
};

struct HealingGrenadeAbilityContainer : GrenadeAbilityContainer, IHealingAbility {
  float healthMod = 0, healthModPerTick = 0, timeActive = 0, timeTick = 0;

  float HealthMod() const override { return healthMod; }
  void UpdateModel(const CS_Ability&) override;

  static void Fields(auto&& field) {
    using T = HealingGrenadeAbilityContainer;
    GrenadeAbilityContainer::Fields(field);
    field(Names<&T::healthMod, &T::healthModPerTick, &T::timeActive, &T::timeTick>);
  }
};

struct MarkerAbilityContainer : ThrownAbility {
  float markLifetime = 10, targetHitAngle = 15;

  static void Fields(auto&& field) {
    ThrownAbility::Fields(field);
    field(Names<&MarkerAbilityContainer::markLifetime, &MarkerAbilityContainer::targetHitAngle>);
  }
};

struct RadarAbilityContainer : ThrownAbility {
  float lifetime = 0, radius = 0;

  void UpdateModel(const CS_Ability&) override;

  static void Fields(auto&& field) {
    ThrownAbility::Fields(field);
    field(Names<&RadarAbilityContainer::lifetime, &RadarAbilityContainer::radius>);
  }
};

// What all mines of a field have in common.
struct MinefieldSettings {
  float activationTime = 0, activationRadius = 0;
  int damage = 0, health = 0;
  float duration = 0;
};

struct MinefieldAbilityContainer : WeaponActiveAbility {
  float finishTime = 0, maxHeightDiff = 0;
  std::string minefieldPrefabName;
  MinefieldSettings minefieldSettings;

  static void Fields(auto&& field) {
    using T = MinefieldAbilityContainer;
    WeaponActiveAbility::Fields(field);
    field(Names<&T::finishTime, &T::maxHeightDiff, &T::minefieldPrefabName, &T::minefieldSettings>);
  }
};

struct ShieldDomeAbilityContainer : WeaponActiveAbility {
  float radius = 0, hitPointsMod = 0, lifetime = 0;
  std::string shieldPrefabName;
  bool blockForEveryone = false;

  void UpdateModel(const CS_Ability&) override;

  static void Fields(auto&& field) {
    using T = ShieldDomeAbilityContainer;
    WeaponActiveAbility::Fields(field);
    field(Names<&T::radius, &T::hitPointsMod, &T::shieldPrefabName, &T::lifetime, &T::blockForEveryone>);
  }
};

enum class MedKitType { Default = 1, ActiveFast, LowDamage, Armor };

struct AidKitContainer : ActiveAbility {
  enum class TypeAidAbility { Auto, LessDamage };
  struct AbilityAid {
    TypeAidAbility type = TypeAidAbility::Auto;
    float percent = 0;
  };

  MedKitType type{};
  // First some health at once, then pointsPerTime every timeForPoints, for secondsReplenishment.
  float instantlyReplenishment = 0;
  float pointsPerTime = 0, timeForPoints = 0, secondsReplenishment = 0;
  int maxCount = 0;
  float applyTime = 0, timeDelay = 0;
  std::vector<AbilityAid> abilities;

  bool IsHpKit() const { return type != MedKitType::Armor; }
  float TotalRestorationPoints() const;
  const AbilityAid* GetAbilityAid(TypeAidAbility) const;
  void UpdateModel(const CS_Ability&) override;

  static void Fields(auto&& field) {
    using T = AidKitContainer;
    ActiveAbility::Fields(field);
    field(Names<&T::type, &T::instantlyReplenishment, &T::pointsPerTime, &T::maxCount, &T::applyTime, &T::timeForPoints,
                &T::timeDelay, &T::secondsReplenishment, &T::abilities>);
  }
};

struct DashAbilityContainer : ActiveAbility {
  float distance = 0, speed = 0, dashSideEffectThreshold = 0.25f, effectScale = 0, additionalFov = 0;
  Curve fovCurve;

  void UpdateModel(const CS_Ability&) override;

  static void Fields(auto&& field) {
    using T = DashAbilityContainer;
    ActiveAbility::Fields(field);
    field(
        Names<&T::distance, &T::speed, &T::dashSideEffectThreshold, &T::effectScale, &T::fovCurve, &T::additionalFov>);
  }
};

// Base of abilities that last for a while.
struct TemporaryAbility : ActiveAbility, ITemporaryAbility {
  static void Fields(auto&& field) {
    ActiveAbility::Fields(field);
    field(Names<&TemporaryAbility::duration>);
  }
};

struct InvincibilityAbilityContainer : TemporaryAbility {
  float speedBonus = 0, percentDamageAbsorb = 0;

  static void Fields(auto&& field) {
    using T = InvincibilityAbilityContainer;
    TemporaryAbility::Fields(field);
    field(Names<&T::speedBonus, &T::percentDamageAbsorb>);
  }
};

struct InvisibilityAbilityContainer : TemporaryAbility {
  float speedBonus = 0;
  Ref<Material> material;

  static void Fields(auto&& field) {
    using T = InvisibilityAbilityContainer;
    TemporaryAbility::Fields(field);
    field(Names<&T::speedBonus, &T::material>);
  }
};

struct ScanerAbilityContainer : TemporaryAbility {
  float radius = 0;

  static void Fields(auto&& field) {
    TemporaryAbility::Fields(field);
    field(Names<&ScanerAbilityContainer::radius>);
  }
};

struct StunAbilityContainer : TemporaryAbility {
  float radius = 0, length = 0;  // size of the cone in which the ability stuns
  bool stackable = false;

  static void Fields(auto&& field) {
    using T = StunAbilityContainer;
    TemporaryAbility::Fields(field);
    field(Names<&T::radius, &T::length, &T::stackable>);
  }
};

}  // namespace game
