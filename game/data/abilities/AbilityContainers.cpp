#include "game/data/abilities/AbilityContainers.h"

#include <algorithm>

#include "engine/animation/AnimatorController.h"
#include "engine/render/Material.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/meta/AbilityList.h"

namespace game {

void ActiveAbility::UpdateModel(const CS_Ability& model) {
  PointsToUse = model.param.points_to_use;
  PointsPerSecondPercent = model.param.points_per_second;
  PointsForKillPercent = model.param.points_per_kill_percent;
  PointsForFullHealthDamage = model.param.points_per_full_health_dmg;
  Level = model.level;
}

int ArmorAbility::ParametersCount() const {
  return type == ArmorAbilityType::HealthRegeneration || type == ArmorAbilityType::ArmorRegeneration ? 3 : 2;
}

void GrenadeAbilityContainer::UpdateModel(const CS_Ability& model) {
  timeToAttack = model.param.cast_time;
  radius = model.param.radius_active;
  maxRadius = model.param.radius_active_max;
  timeExplode = model.param.time_before_active;
  damageMod = model.param.value_1;
  ThrownAbility::UpdateModel(model);
}

void HealingGrenadeAbilityContainer::UpdateModel(const CS_Ability& model) {
  timeActive = model.param.time_active;
  timeTick = model.param.time_tick;
  healthMod = model.param.value_1;
  healthModPerTick = model.param.value_0;
  GrenadeAbilityContainer::UpdateModel(model);
}

void RadarAbilityContainer::UpdateModel(const CS_Ability& model) {
  timeToAttack = model.param.cast_time;
  lifetime = model.param.time_active;
  radius = model.param.radius_active;
  ThrownAbility::UpdateModel(model);
}

void ShieldDomeAbilityContainer::UpdateModel(const CS_Ability& model) {
  hitPointsMod = model.param.value_1;
  lifetime = model.param.time_active;
  radius = model.param.radius_active;
  WeaponActiveAbility::UpdateModel(model);
}

void DashAbilityContainer::UpdateModel(const CS_Ability& model) {
  distance = model.param.value_0;
  speed = model.param.value_1;
  ActiveAbility::UpdateModel(model);
}

void AidKitContainer::UpdateModel(const CS_Ability& model) {
  applyTime = model.param.cast_time;
  instantlyReplenishment = model.param.value_1;
  pointsPerTime = model.param.value_0;
  timeForPoints = model.param.time_tick;
  secondsReplenishment = model.param.time_active;
  ActiveAbility::UpdateModel(model);
}

float AidKitContainer::TotalRestorationPoints() const {
  const float later = timeForPoints > 0 ? secondsReplenishment / timeForPoints * pointsPerTime : 0;
  return instantlyReplenishment + static_cast<float>(RoundHalfEven(later));
}

const AidKitContainer::AbilityAid* AidKitContainer::GetAbilityAid(TypeAidAbility wanted) const {
  return FindBy(abilities, wanted, &AbilityAid::type);
}

static const Registered<ActiveAbility> plain;  // an ability without numbers of its own
static const Registered<ArmorAbility> armorAbility;
static const Registered<AidKitContainer> aidKit;
static const Registered<DashAbilityContainer> dash;
static const Registered<GrenadeAbilityContainer> grenade;
static const Registered<HealingGrenadeAbilityContainer> healingGrenade;
static const Registered<InvincibilityAbilityContainer> invincibility;
static const Registered<InvisibilityAbilityContainer> invisibility;
static const Registered<MarkerAbilityContainer> marker;
static const Registered<MinefieldAbilityContainer> minefield;
static const Registered<RadarAbilityContainer> radar;
static const Registered<ScanerAbilityContainer> scaner;
static const Registered<ShieldDomeAbilityContainer> shieldDome;
static const Registered<StunAbilityContainer> stun;

}  // namespace game
