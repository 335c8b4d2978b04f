#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

enum class UrlType { Cdn, Manifest, AssetsManifest, ServerStatus, Locale };
enum class PlatformType { Android, Develop, Ios, Web, Amazon, Win64, Mac };

// One kind of build, with its platform and language.
struct Build {
  enum class BuildType { Android, AndroidInt, Develop, Ios, IosInt, Web, Amazon, Win64, Mac };
  BuildType Id = BuildType::Android;
  game::PlatformType PlatformType = game::PlatformType::Android;
  std::string_view DefaultLocale = "en";
  static const Build& Create(BuildType);
};

// The client's configuration, made of documents laid over each other: each sets what it names. Made anew at every start
// of the game, so read it where you use it and keep no copy.
class Config {
 public:
  static Config& Instance();
  static Config& Create();  // replaces the Config by one with defaults
  // Replaces the Config by one from "Config/config", "Config/configAndroid" and "config.json" in the data folder.
  static Config& Load();
  // False: the text isn't a valid document. Then nothing has changed, and the log says why.
  bool AppendConfig(std::string_view json);

  void UpdateVersion(std::string photonRoom, std::string server);

  std::string GetUrl(UrlType) const;
  const game::Build& Build() const { return game::Build::Create(BuildType); }
  std::string Platform() const;                      // "android"
  std::string ServerType() const { return "prod"; }  // no document can change it
  int ManifestVersion() const;                       // 12 for "manifest.12.json"; 0 if it names no number
  int MaxRetries() const { return static_cast<int>(RequestAttemptsTime.size()); }
  float GetRetryDelay(int retry) const { return RequestAttemptsTime.at(static_cast<std::size_t>(retry)); }  // seconds

  std::string Version;  // version of the client
  std::string ServerVersion;
  std::string PhotonRoom;  // version of content and rooms: only players with the same one meet
  std::string Lang;        // the player's language, "en"
  std::string NetworkLoaderType, ProxyUrl;
  int RequestTimeout = 0, BundleRequestTimeout = 0;  // seconds; 0: the default
  std::string CdnUrl, ManifestUrl, AssetsManifestUrl, ServerStatusUrl, LocaleUrl;
  std::string SheetsUrl;          // address of the designers' online tables; empty: there are none
  std::string SheetsKey;          // id of the tables' document at SheetsUrl
  bool DeltaDnaDisabled = false;  // no analytics
  game::Build::BuildType BuildType = game::Build::BuildType::Android;
  std::vector<float> RequestAttemptsTime;  // seconds before each retry

  static void Fields(auto&& field) {
    using T = Config;
    field(CamelCase<&T::Version, &T::PhotonRoom, &T::BuildType, &T::NetworkLoaderType, &T::RequestTimeout,
                    &T::RequestAttemptsTime, &T::ProxyUrl, &T::BundleRequestTimeout, &T::CdnUrl, &T::ServerStatusUrl,
                    &T::SheetsUrl, &T::SheetsKey>);
    field(Names<&T::ServerVersion, &T::Lang>);
    field("manifestPath", &T::ManifestUrl);
    field("assetsManifestPath", &T::AssetsManifestUrl);
    field("localePath", &T::LocaleUrl);
    field("ddnaDisabled", &T::DeltaDnaDisabled);
  }
};

struct ConfigUtils {
  // The version that the configuration documents below `configPathRoot` name; "": they name none.
  static std::string GetVersion(const std::string& configPathRoot);
};

}  // namespace game
