#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// Data made by designers, shared by all who read it. Its fields are public and bear the names that they have in the
// documents. Read them where you use them: they may change while the game runs.
struct SerializableContainer : Asset {
  mutable Event<> PresetUpdated;                  // whoever keeps copies of the values must take them anew
  void UpdatePreset() { PresetUpdated.Raise(); }  // call it after writing a field
};

}  // namespace game
