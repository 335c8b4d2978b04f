#pragma once
#include <string>
#include <vector>

#include "game/data/SerializableContainer.h"

namespace game {

struct GeneralContainer : SerializableContainer {
  bool runtimePresetsUpate = true;  // presets may be refreshed from the designers' tables while the game runs
  static void Fields(auto&& field) { field(Names<&GeneralContainer::runtimePresetsUpate>); }
};

// Places of the battle's buttons to choose from.
struct LayoutPreset : Asset {
  struct LayoutConfig {
    std::string name, json;
    static void Fields(auto&& field) { field(Names<&LayoutConfig::name, &LayoutConfig::json>); }
  };
  std::vector<LayoutConfig> defaultLayouts, extraLayouts;
  static void Fields(auto&& field) { field(Names<&LayoutPreset::defaultLayouts, &LayoutPreset::extraLayouts>); }
};

}  // namespace game
