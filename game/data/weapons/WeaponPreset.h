#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "game/data/weapons/RenderingOffsets.h"

namespace game {

struct WeaponAbilityCollection;
struct WeaponSkinContainer;

enum class WeaponType {
  Unknown = -1,
  Primary = 1,
  Backup,
  Melee,
  Sniper,
  Heavy,
  Special,
  Grenade,
  Rifle,
  Machinegun,
  Shotgun,
  Pistol
};
// A set of weapon types: Primary is bit 0, and so on in the order above.
enum class FlaggedWeaponType : std::uint32_t {};
constexpr bool Has(FlaggedWeaponType types, WeaponType type) {
  const int bit = static_cast<int>(type) - 1;
  return bit >= 0 && (static_cast<std::uint32_t>(types) >> bit & 1) != 0;
}

enum class RarityType { Common, Rare, Epic, Legendary };
enum class ProjectileType { Bullet, ProjectileBullet, NoProjectile, Buckshot, Rocket, Ray, Special };
enum class ShootingMode { Single, Automatic, Series, None };
enum class SightType { None };

// What a shot leaves where it hits. Sent between clients.
enum class WeaponDecalType : std::uint8_t { Default, Enemy, EnemyCritical, Water, Stronghold, None, StrongholdEnemy };

// Whatever a player can equip.
struct IEquipablePreset {
  virtual ~IEquipablePreset() = default;
  virtual std::string Id() const = 0;
};

// Whatever is held in the hands: guns, knives, and abilities that are thrown.
struct IWeaponPreset : virtual IEquipablePreset {
  std::string prefabName;  // names the models: "Weapons/NAME/NAME_FPS"
  Ref<WeaponSkinContainer> skinContainer;
  game::RenderingOffsets renderingOffsets;
  Vec3 presentationPosition{0}, presentationRotation{0}, presentationScale{0};

  virtual WeaponType Type() const = 0;
  virtual Ref<WeaponAbilityCollection> AbilityCollection() const { return {}; }
  const std::string& PrefabName() const { return prefabName; }
  Ref<WeaponSkinContainer> SkinContainer() const { return skinContainer; }
  const game::RenderingOffsets& RenderingOffsets() const { return renderingOffsets; }
  Vec3 PresentationPosition() const { return presentationPosition; }
  Vec3 PresentationRotation() const { return presentationRotation; }
  Vec3 PresentationScale() const { return presentationScale; }
};

struct IAutoAimRectSettings {
  virtual ~IAutoAimRectSettings() = default;
  virtual bool ShowDebugRect() const = 0;
  virtual float RectScaleStartDistance() const = 0;
  virtual float BoundsScaleDistanceFactorHorizontal() const = 0;
  virtual float BoundsScaleDistanceFactorVertical() const = 0;
};

}  // namespace game
