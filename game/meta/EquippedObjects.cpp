#include "game/meta/EquippedObjects.h"

#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

Ref<IEquipablePreset> FindWeaponPreset(std::string_view resourceName) {
  if (resourceName.empty()) {
    CinderLog::LogError("Unable to update preset, server data isn't initialized");
    return nullptr;
  }
  return TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset(resourceName);
}

}  // namespace

Ref<IEquipablePreset> MainWeaponModel::Preset() const { return FindWeaponPreset(ServerContainer.ResourceName()); }
Ref<IEquipablePreset> MeleeWeaponModel::Preset() const { return FindWeaponPreset(ResourceName); }
Ref<IEquipablePreset> AbilityModel::Preset() const {
  return TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByPresetId(Id);
}

void MainWeaponModel::Serialize(ByteWriter& writer) const {
  writer.Put(ServerContainer.ToJSON());
  writer.Put(SkinId);
  for (const int ability : Abilities) writer.Put(static_cast<std::uint8_t>(ability));
}

MainWeaponModel MainWeaponModel::Deserialize(ByteReader& reader) {
  MainWeaponModel model;
  RemoteWeaponConfig config;
  const auto json = reader.Get<std::string>();
  if (reader.Ok() && !ReadJson(json, config)) reader.Refuse();
  model.ServerContainer.ApplyConfig(config);
  model.SkinId = reader.Get<std::string>();
  for (int& ability : model.Abilities) ability = reader.Get<std::uint8_t>();
  return model;
}

void MeleeWeaponModel::Serialize(ByteWriter& writer) const { writer.Put(ResourceName); }
MeleeWeaponModel MeleeWeaponModel::Deserialize(ByteReader& reader) {
  return MeleeWeaponModel(reader.Get<std::string>());
}

void AbilityModel::Serialize(ByteWriter& writer) const { writer.Put(Id); }
AbilityModel AbilityModel::Deserialize(ByteReader& reader) { return AbilityModel(reader.Get<std::string>()); }

const IEquippedObject* SelectedWeaponsAndAbilities::At(WeaponSlotType slot) const {
  switch (slot) {
    case WeaponSlotType::MainPrimary:
    case WeaponSlotType::MainSecondary: {
      const auto index = static_cast<std::size_t>(slot);
      return index < MainWeapons.size() ? &MainWeapons[index] : nullptr;
    }
    case WeaponSlotType::Melee: return &MeleeWeapon;
    case WeaponSlotType::Ability: return &ActiveAbility;
  }
  return nullptr;
}

}  // namespace game
