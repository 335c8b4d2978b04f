#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "game/foundation/BaseGameObject.h"

namespace game {

// The channel to the meta server: asks whether it is up, then connects.
class ServerManager : public BaseGameObject {
 public:
  struct ServerStatus {
    std::string serverStatus;    // "ok", or it is being mended
    double maintenanceTime = 0;  // until then, unix seconds
    std::string versionStatus;   // "actual", "needUpdate", "mustUpdate"
    std::vector<std::string> supportedLanguages;
    std::string url;  // of the channel, without a slash at its end

    static void Fields(auto&& field) {
      using T = ServerStatus;
      field("serverStatus", &T::serverStatus);
      field("maintenanceTime", &T::maintenanceTime);
      field("versionStatus", &T::versionStatus);
      field("supportedLanguages", &T::supportedLanguages);
      field("url", &T::url);
    }
  };
  using Answer = Delegate<const std::string&>;  // the status as JSON; what went wrong

  static Ref<ServerManager> Instance();
  void StartCheckServerStatus(Answer onComplete = {}, Answer onError = {});  // none: connects, or shows why not
  void RunMainServer();
  static bool isConnectMainServer();
  void Send(std::string_view command, std::string_view json);
};

}  // namespace game
