#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

enum class BuildType { Android, AndroidInt, Develop, Ios, IosInt, Web, Amazon, Win64, Mac };

// The client's configuration, made of documents laid over each other: each sets what it names. Made anew at every start of
// the game, so read it where you use it and keep no copy.
class Config {
 public:
  static Config& Instance();
  static Config& Create();  // with defaults; replaces the one before
  // Made anew from "Config/config", "Config/configAndroid" and "config.json" in the data folder.
  static Config& Load();
  // False: the text isn't a valid document. Then nothing has changed, and the log says why.
  bool AppendConfig(std::string_view json);

  std::string_view DefaultLocale() const { return BuildType == game::BuildType::Android ? "ru" : "en"; }
  std::string ServerType() const { return "prod"; }  // whatever a document says

  std::string Version;        // of the client
  std::string PhotonRoom;     // version of content and rooms: only equals meet
  std::string Lang;           // of the player, "en"
  float RequestTimeout = 30;  // seconds
  std::string CdnUrl, ManifestUrl, ServerStatusUrl, LocaleUrl;
  std::string SheetsUrl;          // of the designers' online tables; empty: there are none
  std::string SheetsKey;          // of their document
  bool DeltaDnaDisabled = false;  // no analytics
  game::BuildType BuildType = game::BuildType::Android;
  std::vector<float> RequestAttemptsTime;  // seconds before each retry

  static void Fields(auto&& field) {
    using T = Config;
    field(CamelCase<&T::Version, &T::PhotonRoom, &T::BuildType, &T::RequestTimeout, &T::RequestAttemptsTime, &T::CdnUrl,
                    &T::ServerStatusUrl, &T::SheetsUrl, &T::SheetsKey>);
    field(Names<&T::Lang>);
    field("manifestPath", &T::ManifestUrl);
    field("localePath", &T::LocaleUrl);
    field("ddnaDisabled", &T::DeltaDnaDisabled);
  }
};

}  // namespace game
