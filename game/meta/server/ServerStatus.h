#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"

namespace game {

// What the meta server says of itself before anyone signs in.
struct ServerStatus {
  std::string serverStatus;    // "ok"; anything else: the server is being mended
  double maintenanceTime = 0;  // when the maintenance ends, unix seconds
  std::string versionStatus;   // "actual", "needUpdate", "mustUpdate"
  std::vector<std::string> supportedLanguages;
  std::string url;  // address to connect to, without a slash at its end
};

}  // namespace game
