#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "game/data/weapons/WeaponPreset.h"
#include "game/devtools/TunedRecord.h"

namespace game {

// Values that are tuned together.
struct TunedSource {
  TunedRecord (*find)();      // none: nothing is there now, like a weapon in the lobby
  void (*changed)() = [] {};  // tells whoever must hear of it
  bool (*isLocked)(std::string_view field) = [](std::string_view) { return false; };  // somebody else decides it now
  std::vector<Ref<IWeaponPreset>> (*weapons)() = [] { return std::vector<Ref<IWeaponPreset>>(); };  // to choose from
};
// One of those, instead of what the local player holds.
Ref<IWeaponPreset>& WeaponToTune();

// What a developer can change while the game runs. A category has one source.
struct DebugOption {
  std::string_view category, name;
  const TunedSource& source;
  std::string_view field;
  float min = 0, max = 0;  // numbers are at least so much; with a `max` above that it has a slider up to there
};
std::span<const DebugOption> DebugOptions();

// To be pasted into the document that they come from: a whole set, or the fields of a weapon's preset.
std::string CopyCategory(std::string_view category);

struct DebugAction {
  std::string_view category, name;
  void (*act)();
};
std::span<const DebugAction> DebugActions();

}  // namespace game
