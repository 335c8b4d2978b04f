#pragma once
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/weapons/ServerWeaponContainer.h"

namespace engine {
struct AnimatorController;
}

namespace game {

// Properties that abilities of several classes have in common.
struct IThrowableAbility {
  float speed = 0, minSpeed = 0, speedModifer = 1, timeToAttack = 0, maxAngleDrop = 0, impulseScale = 0;
  Vec3 throwCorrection{0, 1, 0};

  virtual ~IThrowableAbility() = default;
  float Speed() const { return speed; }
  float MinSpeed() const { return minSpeed; }
  Vec3 ThrowCorrection() const { return throwCorrection; }
  float TimeToAttack() const { return timeToAttack; }  // seconds
  float MaxAngleDrop() const { return maxAngleDrop; }  // degrees
  float ImpulseScale() const { return impulseScale; }
};
struct ITemporaryAbility {
  float duration = 0;  // seconds
  virtual ~ITemporaryAbility() = default;
  float Duration() const { return duration; }
};
struct IDamageAbility {
  virtual ~IDamageAbility() = default;
  virtual float DamageMod() const = 0;
};
struct IHealingAbility {
  virtual ~IHealingAbility() = default;
  virtual float HealthMod() const = 0;
};

// Base of abilities that are held in the hands like a weapon.
struct WeaponActiveAbility : ActiveAbility, IWeaponPreset {
  WeaponType type{};
  Vec3 positionTPS{0}, rotationTPS{0};  // in the hand, as others see it
  int fov = 30;
  Vec3 offset{0};
  Ref<AnimatorController> animatorController;
  ServerWeaponContainer remote;

  std::string Id() const override { return presetId; }
  WeaponType Type() const override { return type; }

  static void Fields(auto&& field) {
    using T = WeaponActiveAbility;
    ActiveAbility::Fields(field);
    field(Names<&T::prefabName, &T::type, &T::skinContainer, &T::positionTPS, &T::rotationTPS, &T::renderingOffsets,
                &T::fov, &T::offset, &T::presentationPosition, &T::presentationRotation, &T::presentationScale,
                &T::animatorController>);
  }
};

// Base of abilities that are thrown.
struct ThrownAbility : WeaponActiveAbility, IThrowableAbility {
  static void Fields(auto&& field) {
    using T = ThrownAbility;
    WeaponActiveAbility::Fields(field);
    field(Names<&T::speed, &T::minSpeed, &T::speedModifer, &T::throwCorrection, &T::timeToAttack, &T::maxAngleDrop,
                &T::impulseScale>);
  }
};

}  // namespace game
