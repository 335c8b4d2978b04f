#pragma once
#include <string>
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Paths and addresses as text. Both / and \ separate their parts.
struct FileUtility {
  static std::string appendToPath(std::string_view path, std::string_view more);
  static std::string withoutExtension(std::string_view path);  // up to the last dot, even in a folder's name
};

}  // namespace game
