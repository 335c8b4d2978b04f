#pragma once
#include <string>

#include "game/data/SerializableContainer.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

struct CS_Ability;

enum class ActiveAbilityType {
  Grenade,
  Dash,
  Invincibility,
  Scanner,
  Radar,
  Healing,
  Marker,
  Stun,
  Invisibility,
  Landmine,
  ShieldDome
};

enum class AbilityButtonThemeType { Red, Green, Blue };

// Base of all abilities that a player sets off.
struct ActiveAbility : SerializableContainer, virtual IEquipablePreset {
  std::string presetId;
  ActiveAbilityType abilityType = ActiveAbilityType::Grenade;
  std::string displayName, description;  // keys of texts
  std::string iconName, cardSpriteName;
  AbilityButtonThemeType buttonTheme = AbilityButtonThemeType::Blue;
  bool clampPoints = true;         // at most one use is saved up
  int PointsToUse = 0, Level = 0;  // these and the next three come from the server
  float PointsPerSecondPercent = 0, PointsForKillPercent = 0, PointsForFullHealthDamage = 0;
  bool IsUnavailable = false;  // the server doesn't know the ability

  std::string Id() const override { return presetId; }
  std::string IconName() const { return "Abilities/VisualContent/UI/Icons/" + iconName; }  // path of the icon
  std::string CardSpriteName() const { return "Abilities/VisualContent/UI/AbilityCards/" + cardSpriteName; }
  bool IsClosed(int playerLevel) const { return playerLevel < Level; }
  virtual void UpdateModel(const CS_Ability&);  // an override takes its own values, then calls this

  static void Fields(auto&& field) {
    using T = ActiveAbility;
    field(Names<&T::presetId, &T::abilityType, &T::displayName, &T::description, &T::iconName, &T::cardSpriteName,
                &T::buttonTheme, &T::clampPoints>);
  }
};

enum class ArmorAbilityType { SpeedBonus, HealthRegeneration, ArmorRegeneration, FireResistance, PoisonResistance };

// What a helmet or a body skin does for whoever wears it.
struct ArmorAbility : SerializableContainer {
  std::string presetId;
  ArmorAbilityType type = ArmorAbilityType::SpeedBonus;
  float floatParameter1 = 0, floatParameter2 = 0, floatParameter3 = 0;
  int ParametersCount() const;  // how many of the parameters above the ability uses

  static void Fields(auto&& field) {
    using T = ArmorAbility;
    field(Names<&T::presetId, &T::type, &T::floatParameter1, &T::floatParameter2, &T::floatParameter3>);
  }
};

}  // namespace game
