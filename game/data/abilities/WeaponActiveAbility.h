#pragma once
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/weapons/HeldPreset.h"
#include "game/data/weapons/ServerWeaponContainer.h"

namespace engine {
struct AnimatorController;
}

namespace game {

// What readers may ask of an ability, whatever it is.
struct IThrowableAbility {
  virtual ~IThrowableAbility() = default;
  virtual float Speed() const = 0;
  virtual float MinSpeed() const = 0;
  virtual Vec3 ThrowCorrection() const = 0;
  virtual float TimeToAttack() const = 0;  // seconds
  virtual float MaxAngleDrop() const = 0;  // degrees
  virtual float ImpulseScale() const = 0;
};
struct ITemporaryAbility {
  virtual ~ITemporaryAbility() = default;
  virtual float Duration() const = 0;  // seconds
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
struct WeaponActiveAbility : ActiveAbility, HeldPreset {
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

// Base of those that are thrown.
struct ThrownAbility : WeaponActiveAbility, IThrowableAbility {
  float speed = 0, minSpeed = 0, speedModifer = 1, timeToAttack = 0, maxAngleDrop = 0, impulseScale = 0;
  Vec3 throwCorrection{0, 1, 0};

  float Speed() const override { return speed; }
  float MinSpeed() const override { return minSpeed; }
  Vec3 ThrowCorrection() const override { return throwCorrection; }
  float TimeToAttack() const override { return timeToAttack; }
  float MaxAngleDrop() const override { return maxAngleDrop; }
  float ImpulseScale() const override { return impulseScale; }

  static void Fields(auto&& field) {
    using T = ThrownAbility;
    WeaponActiveAbility::Fields(field);
    field(Names<&T::speed, &T::minSpeed, &T::speedModifer, &T::throwCorrection, &T::timeToAttack, &T::maxAngleDrop,
                &T::impulseScale>);
  }
};

}  // namespace game
