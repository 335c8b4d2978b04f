#pragma once
#include <string>
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Paths and addresses as text. Both slashes separate.
struct FileUtility {
  static std::string appendToPath(std::string_view path, std::string_view more);
  static std::string withoutExtension(std::string_view path);  // up to the last dot, wherever it is
};

}  // namespace game
