/*
 * Joins and cuts paths purely as text, without asking the file system.
 */
#include "game/foundation/tools/FileUtility.h"

namespace game {

std::string FileUtility::appendToPath(std::string_view path, std::string_view more) {
  // An empty side gets no separator, so "" and "a" give "a", not "/a".
  const bool isJoined = path.empty() || more.empty() || path.ends_with('/') || path.ends_with('\\');
  return std::string(path) + (isJoined ? "" : "/") + std::string(more);
}

std::string FileUtility::withoutExtension(std::string_view path) {
  return std::string(path.substr(0, path.rfind('.')));
}

}  // namespace game
