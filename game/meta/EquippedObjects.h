#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>
#include "engine/core/Bytes.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

enum class WeaponSlotType : std::uint8_t { MainPrimary, MainSecondary, Melee, Ability };

// What a player carries into a battle, as clients tell each other. Plain values. Deserialize doesn't report damaged
// data: ask the reader's Ok() after the last object.
struct IEquippedObject {
  virtual ~IEquippedObject() = default;
  virtual Ref<IEquipablePreset> Preset() const = 0;  // none: this client has no such thing
};

struct MainWeaponModel : IEquippedObject {
  ServerWeaponContainer ServerContainer;
  std::string SkinId;
  std::array<int, 3> Abilities{};  // one byte each on the wire
  int Id() const { return ServerContainer.Id(); }
  Ref<IEquipablePreset> Preset() const override;
  void Serialize(ByteWriter&) const;
  static MainWeaponModel Deserialize(ByteReader&);
};

struct MeleeWeaponModel : IEquippedObject {
  explicit MeleeWeaponModel(std::string resourceName = {}) : ResourceName(std::move(resourceName)) {}
  std::string ResourceName;
  Ref<IEquipablePreset> Preset() const override;
  void Serialize(ByteWriter&) const;
  static MeleeWeaponModel Deserialize(ByteReader&);
};

struct AbilityModel : IEquippedObject {
  explicit AbilityModel(std::string id = {}) : Id(std::move(id)) {}
  std::string Id;  // preset id
  Ref<IEquipablePreset> Preset() const override;
  void Serialize(ByteWriter&) const;
  static AbilityModel Deserialize(ByteReader&);
};

struct SelectedWeaponsAndAbilities {
  std::vector<MainWeaponModel> MainWeapons;  // first and second slot; a test bot has one
  MeleeWeaponModel MeleeWeapon;
  AbilityModel ActiveAbility;
  const IEquippedObject* At(WeaponSlotType) const;  // null: an empty slot
};

}  // namespace game
