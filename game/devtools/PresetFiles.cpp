#include "game/devtools/PresetFiles.h"

#include "engine/core/Files.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

// The file always lies in this folder, whatever path the name has.
std::filesystem::path FileOf(std::string_view name) {
  return Folders::Data() / "Resources/Presets" / std::filesystem::path(name).filename();
}

}  // namespace

std::string SaveAsJson(const SerializableContainer& preset) {
  const std::string name = preset.name + ".json";
  const JsonStyle style{.enumNames = true, .indent = true};
  const bool isWritten =
      WriteFile(FileOf(name), WriteJson(dynamic_cast<const void*>(&preset), *FindType(preset), style));
  return isWritten ? name : "";
}

void LoadFromJson(SerializableContainer& preset, std::string_view file) {
  const std::optional<std::string> json = ReadFile(FileOf(file));
  if (!json || !ReadJson(*json, dynamic_cast<void*>(&preset), *FindType(preset)))
    return CinderLog::LogError("Invalid file name!");
  preset.UpdatePreset();
}

}  // namespace game
