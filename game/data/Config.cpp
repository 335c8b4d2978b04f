#include "game/data/Config.h"

#include "engine/assets/Asset.h"
#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PlainText.h"
#include "game/foundation/tools/FileUtility.h"

namespace game {
namespace {

using enum Build::BuildType;

constexpr Build Builds[] = {
    {Android, PlatformType::Android, "ru"},
    {AndroidInt, PlatformType::Android},
    {Develop, PlatformType::Develop},
    {Ios, PlatformType::Ios},
    {IosInt, PlatformType::Ios},
    {Web, PlatformType::Web},
    {Amazon, PlatformType::Amazon},
    {Win64, PlatformType::Win64},
    {Mac, PlatformType::Mac},
};

constexpr std::string_view Documents[] = {"Config/config", "Config/configAndroid"};

Global<Config> config;

}  // namespace

const Build& Build::Create(BuildType type) { return Builds[static_cast<std::size_t>(type)]; }

Config& Config::Instance() { return *config; }

Config& Config::Create() { return *config = {}; }

void Config::UpdateVersion(std::string photonRoom, std::string server) {
  PhotonRoom = std::move(photonRoom);
  Version = std::move(server);
}

Config& Config::Load() {
  Config& fresh = Create();
  for (const std::string_view path : Documents) {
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

std::string Config::GetUrl(UrlType type) const {
  switch (type) {
    case UrlType::Cdn: return CdnUrl;
    case UrlType::Manifest: return FileUtility::appendToPath(CdnUrl, ManifestUrl);
    case UrlType::AssetsManifest: return FileUtility::appendToPath(CdnUrl, AssetsManifestUrl);
    case UrlType::ServerStatus: return ServerStatusUrl;
    case UrlType::Locale: return LocaleUrl + "/" + Lang + ".json";
  }
  return {};
}

std::string Config::Platform() const { return ToLower(EnumName(Build().PlatformType)); }

int Config::ManifestVersion() const {
  const std::size_t end = ManifestUrl.rfind('.');
  if (end == std::string::npos || end == 0) return 0;
  const std::size_t start = ManifestUrl.rfind('.', end - 1) + 1;  // without an earlier dot: npos + 1, which is 0
  return ReadNumber<int>(std::string_view(ManifestUrl).substr(start, end - start)).value_or(0);
}

std::string ConfigUtils::GetVersion(const std::string& configPathRoot) {
  std::string version;
  for (const std::string_view path : Documents) {
    const auto document = ParseJson(ReadFile(configPathRoot + std::string(path) + ".json").value_or("{}"));
    const Json own = document && document->is_object() ? document->value("version", Json()) : Json();
    if (!own.is_null()) version = own.is_string() ? own.get<std::string>() : own.dump();
  }
  return version;
}

}  // namespace game
