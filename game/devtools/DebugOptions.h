#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "game/data/weapons/WeaponPreset.h"
#include "game/devtools/TunedRecord.h"

namespace game {

// Values that are tuned together.
struct TunedSource {
  TunedRecord (*find)();      // empty: there is nothing to tune now, like a weapon in the lobby
  void (*changed)() = [] {};  // tells whoever must hear of it
  bool (*isLocked)(std::string_view field) = [](std::string_view) { return false; };  // somebody else decides it now
  std::vector<Ref<IWeaponPreset>> (*weapons)() = [] { return std::vector<Ref<IWeaponPreset>>(); };  // to choose from
};
// The one of these weapons to tune; null: what the local player holds.
Ref<IWeaponPreset>& WeaponToTune();

// What a developer can change while the game runs. A category has one source.
struct DebugOption {
  std::string_view category, name;
  const TunedSource& source;
  std::string_view field;
  float min = 0, max = 0;  // numbers are at least `min`; with a larger `max` a slider goes up to that
};
std::span<const DebugOption> DebugOptions();

// The category's values, to be pasted into their document: a whole set, or the fields of a weapon's preset.
std::string CopyCategory(std::string_view category);

struct DebugAction {
  std::string_view category, name;
  void (*act)();
};
std::span<const DebugAction> DebugActions();

}  // namespace game
