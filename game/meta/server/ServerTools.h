#pragma once
#include <cstdint>
#include <string>

#include "game/foundation/Game.h"

namespace game {

struct ServerTools {
  static std::int64_t UnixTimeSpanMilliseconds();  // since 1970, UTC
  static std::string XmlFormat(std::string text);  // as it may stand in XML, and without what spoils a line of the log
};

}  // namespace game
