#pragma once
#include <cstdint>
#include <string>

#include "game/foundation/Game.h"

namespace game {

struct ServerTools {
  static std::int64_t UnixTimeSpanMilliseconds();  // since 1970, UTC
  static std::string XmlFormat(std::string text);  // escaped for XML, in one line, without []+^
};

}  // namespace game
