#pragma once
#include <string>
#include <string_view>

#include "game/data/SerializableContainer.h"

namespace game {

// Designers' data as files in Resources/Presets of the data folder.
std::string SaveAsJson(const SerializableContainer& preset);  // the file's name; "": it can't be written
void LoadFromJson(SerializableContainer& preset, std::string_view file);

}  // namespace game
