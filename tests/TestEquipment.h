#pragma once
#include <string>

#include "engine/assets/Package.h"
#include "engine/core/Files.h"
#include "game/foundation/TheGame.h"
#include "game/meta/EquippedObjects.h"
#include "game/meta/server/Pushed.h"
#include "game/startup/content/ContentPackages.h"

namespace game {

// For tests: what players fight with, out of the real packages and with the numbers of the real server.
struct TestEquipment {
  static constexpr const char* Rifle = "S1_Rifle";
  static constexpr const char* Sniper = "S3_Sniper";
  static constexpr const char* Knife = "S1_Knife";
  static constexpr const char* Ability = "GrenadeAbility";

  static void Open() {
    for (const std::string name : {"weapons", "abilities"}) {
      const std::string path = "build/content/streaming/bundles/high/default/" + name + ".zip";
      TheGame::ioc().getClass<IBundlesManager>()->LoadBundle(name, path, Package::Open(path));
    }
    for (const std::string push : {"cfg", "ability"})
      ServerHandlers::OnEvent(push, ReadFile("build/content/meta/" + push + ".json").value_or(""));
  }

  static SelectedWeaponsAndAbilities Selected(const char* first = Rifle) {
    const auto numbers = TheGame::ioc().getClass<IWeaponServerConfigs>();
    SelectedWeaponsAndAbilities selected;
    for (const char* gun : {first, Sniper}) selected.MainWeapons.emplace_back().ServerContainer = *numbers->Find(gun);
    selected.MeleeWeapon = MeleeWeaponModel(Knife);
    selected.ActiveAbility = AbilityModel(Ability);
    return selected;
  }
};

}  // namespace game
