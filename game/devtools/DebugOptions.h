#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "game/data/weapons/WeaponPreset.h"
#include "game/devtools/TunedRecord.h"

namespace game {

// Values that are tuned together.
struct TunedSource {
  TunedRecord (*find)();      // empty: there is nothing to tune now, as in the lobby, where players have no weapon
  void (*changed)() = [] {};  // called after each change
  bool (*isLocked)(std::string_view field) = [](std::string_view) { return false; };  // true: online tables set it
  // The weapons from which a developer may choose the one to tune.
  std::vector<Ref<IWeaponPreset>> (*weapons)() = [] { return std::vector<Ref<IWeaponPreset>>(); };
};
// The weapon that a developer has chosen to tune; null: the one that the local player holds.
Ref<IWeaponPreset>& WeaponToTune();

// What a developer can change while the game runs. All options of a category have the same source.
struct DebugOption {
  std::string_view category, name;
  const TunedSource& source;
  std::string_view field;
  float min = 0, max = 0;  // limits of a number; if `max` isn't above `min`, there is no upper limit
};
std::span<const DebugOption> DebugOptions();

// JSON for designers' documents: the category's values or, if these belong to the developer's set, the whole set.
std::string CopyCategory(std::string_view category);

struct DebugAction {
  std::string_view category, name;
  void (*act)();
};
std::span<const DebugAction> DebugActions();

}  // namespace game
