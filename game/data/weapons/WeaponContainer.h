#pragma once
#include <string>
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/core/Scene.h"
#include "game/data/SerializableContainer.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/data/weapons/WeaponControllerContainers.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

// A push to the body of whoever this weapon killed.
struct RagdollForces {
  float headForce = 0, bodyForce = 0;
};

// One kind of gun. Its asset is "Weapons/NAME/NAME"; all guns with that name share one copy of the asset.
struct WeaponContainer : SerializableContainer, IWeaponPreset, IAutoAimRectSettings {
  struct AnimationData {
    int clipIndex = 0;
    float weight = 0;  // how often it is chosen, compared with the other clips
  };

  std::string presetId;
  Ref<SceneObject> tracerPrefab;
  std::string projectileName;
  Ref<UFPSWeaponControllerContainer> ufpsContainer;
  WeaponType type = WeaponType::Unknown;
  ProjectileType projectileType{};
  SightType sightType{};
  ShootingMode shots{};
  RarityType rarity{};
  int tier = 0, unlockLvl = 0;
  float shootMoveColldown = 1;
  std::vector<AnimationData> reloadingAnimations;
  float reloadingDelay = 0;
  int power = 0;
  bool isShowTracer = false, isShowCooldown = true, isCheckForBackup = true;

  // Fires by itself at what is under the crosshair
  bool isAutoShoot = false, isSniperAutoShoot = false;
  float maxCameraSpeedForShoot = 50, autoShootStartDelay = 0.5f, sniperAimingRatio = 0.5f;
  float sniperAimingResetMultipler = 1, autoShootDelay = 0, multyResetDelay = 1;
  bool isOnlyShootDelay = false, showSniperAim = false;
  float timeToDropAim = 0;
  bool isDistanceBlockOn = false, useAimIndicator = false, isPerfectFirstShot = false;
  int lowAmmoVibrationAmmoCount = 5;

  // The zone around an enemy in which the gun goes on firing by itself. It grows with the enemy's distance
  float zoneScaleStartDistance = 0, zoneScaleHorizontalFactor = 0, zoneScaleHVerticalFactor = 0;
  float zoneLifetime = 2;
  bool showDebugRect = false;

  // Projectiles and continuous damage
  float projectileSpeed = 0, maxDamageRadius = 0, changeDamageRadius = 0;
  int shotsNum = 0;
  float fireDelay = 0, timeForDamage = 0;

  // Aiming down the sight
  bool isAimAvailable = false, isSpriteAim = false;
  std::string aimTypeSprite;
  float sensAimPercent = 1, blackShowPerc = 0.5f, meshTurnOffTime = 0.1f, meshTurnOnTime = 0.1f;
  float timeShowBlackEndAim = 0.1f, timeDestroyBlackAim = 0.3f;
  bool useProceduralAnimationWhenAnim = false;
  float proceduralShootingAmplitude = 0.015f, proceduralShootingTime = 0.15f;

  // Where aim assist finds targets, in metres
  float distanceAutoAim = 0, minDistanceAutoAim = 0, radiusAutoAim = 0;

  // Field of view. aimFOV is a share of the usual one
  float aimFOV = 0, aimFovSpeedChangeMultipler = 0.6f, aimFovTime = 0.5f;
  Curve shootFovCurve;
  float shootFovIdleMul = 0, shootFovMoveMul = 1.2f, shootFovTime = 0, distanceToAttackBackup = 0;
  Ref<WeaponAbilityCollection> abilitiesContainer;
  int fov = 0, fovAim = 30;  // degrees, for drawing the gun in the hands
  float meshsFovChangeSpeed = 150;

  // Where the model stands, in the hands and in pictures
  Vec3 offset{0}, ufpsOffset{0}, rotation{0};
  RagdollForces forces;
  SpreadSettings spreadSettings;
  float animationMaxSpeed = 7;
  Curve animationSpeedCurve{{1, 1}};
  Vec3 angleFix{3.05, -0.95, 0}, offsetFix{0, -0.001, 0};

  WeaponContainer() { presentationScale = Vec3{1}; }

  float ShootFovIdlePattern(float normalizedTime) const;
  float ShootFovMovePattern(float normalizedTime) const;

  std::string Id() const override { return presetId; }
  WeaponType Type() const override { return type; }
  Ref<WeaponAbilityCollection> AbilityCollection() const override { return abilitiesContainer; }
  bool ShowDebugRect() const override { return showDebugRect; }
  float RectScaleStartDistance() const override { return zoneScaleStartDistance; }
  float BoundsScaleDistanceFactorHorizontal() const override { return zoneScaleHorizontalFactor; }
  float BoundsScaleDistanceFactorVertical() const override { return zoneScaleHVerticalFactor; }

  static void Fields(auto&& field) {
    using T = WeaponContainer;
    field(Names<&T::presetId, &T::prefabName, &T::tracerPrefab, &T::projectileName, &T::skinContainer,
                &T::ufpsContainer, &T::type, &T::projectileType, &T::sightType, &T::shots, &T::rarity, &T::tier,
                &T::unlockLvl, &T::shootMoveColldown, &T::reloadingAnimations, &T::reloadingDelay, &T::power,
                &T::isShowTracer, &T::isShowCooldown, &T::isCheckForBackup, &T::isAutoShoot, &T::isSniperAutoShoot,
                &T::maxCameraSpeedForShoot, &T::autoShootStartDelay, &T::sniperAimingRatio,
                &T::sniperAimingResetMultipler, &T::autoShootDelay, &T::multyResetDelay, &T::isOnlyShootDelay,
                &T::showSniperAim, &T::timeToDropAim, &T::isDistanceBlockOn, &T::useAimIndicator,
                &T::isPerfectFirstShot, &T::lowAmmoVibrationAmmoCount, &T::zoneScaleStartDistance,
                &T::zoneScaleHorizontalFactor, &T::zoneScaleHVerticalFactor, &T::zoneLifetime, &T::showDebugRect,
                &T::projectileSpeed, &T::maxDamageRadius, &T::changeDamageRadius, &T::shotsNum, &T::fireDelay,
                &T::timeForDamage, &T::isAimAvailable, &T::isSpriteAim, &T::aimTypeSprite, &T::sensAimPercent,
                &T::blackShowPerc, &T::meshTurnOffTime, &T::meshTurnOnTime, &T::timeShowBlackEndAim,
                &T::timeDestroyBlackAim, &T::useProceduralAnimationWhenAnim, &T::proceduralShootingAmplitude,
                &T::proceduralShootingTime, &T::distanceAutoAim, &T::minDistanceAutoAim, &T::radiusAutoAim, &T::aimFOV,
                &T::aimFovSpeedChangeMultipler, &T::aimFovTime, &T::shootFovCurve, &T::shootFovIdleMul,
                &T::shootFovMoveMul, &T::shootFovTime, &T::distanceToAttackBackup, &T::fov, &T::fovAim,
                &T::meshsFovChangeSpeed, &T::offset, &T::ufpsOffset, &T::rotation, &T::forces, &T::renderingOffsets,
                &T::presentationPosition, &T::presentationRotation, &T::presentationScale, &T::spreadSettings,
                &T::animationMaxSpeed, &T::animationSpeedCurve, &T::angleFix, &T::offsetFix>);
    field(Names<&T::abilitiesContainer>, Optional);
  }
};

}  // namespace game
