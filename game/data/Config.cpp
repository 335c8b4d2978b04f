#include "game/data/Config.h"

#include "engine/assets/Asset.h"
#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace game {
namespace {

Global<Config> config;

}  // namespace

Config& Config::Instance() { return *config; }

Config& Config::Create() { return *config = {}; }

Config& Config::Load() {
  Config& fresh = Create();
  for (const std::string_view path : {"Config/config", "Config/configAndroid"}) {
    if (const Ref<TextAsset> document = Resources::Load<TextAsset>(path)) fresh.AppendConfig(document->text);
  }
  const std::string own = ReadFile(Folders::Data() / "config.json").value_or("");
  if (!own.empty()) fresh.AppendConfig(own);
  return fresh;
}

bool Config::AppendConfig(std::string_view text) {
  const std::optional<Json> document = ParseJson(text);
  if (!document || !document->is_object()) {
    Log::Error("A configuration must be a JSON object");
    return false;
  }
  Config changed = *this;
  if (!FromJson(*document, changed)) return false;
  if (EnumName(changed.BuildType).empty()) {
    Log::Error("Unknown BuildType value: " + std::to_string(static_cast<int>(changed.BuildType)));
    return false;
  }
  *this = std::move(changed);
  return true;
}

}  // namespace game
