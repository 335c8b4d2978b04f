#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"

namespace game {

// What the meta server says of itself before anyone signs in.
struct ServerStatus {
  std::string serverStatus;    // "ok", or it is being mended
  double maintenanceTime = 0;  // when the maintenance ends, unix seconds
  std::string versionStatus;   // "actual", "needUpdate", "mustUpdate"
  std::vector<std::string> supportedLanguages;
  std::string url;  // address of the channel, without a slash at its end
};

}  // namespace game
