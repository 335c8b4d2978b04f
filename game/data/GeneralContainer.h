#pragma once
#include "game/data/SerializableContainer.h"

namespace game {

struct GeneralContainer : SerializableContainer {
  bool runtimePresetsUpate = true;  // presets may be refreshed from the designers' tables while the game runs
  static void Fields(auto&& field) { field(Names<&GeneralContainer::runtimePresetsUpate>); }
};

}  // namespace game
