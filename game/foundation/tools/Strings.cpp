/*
 * Finds blank text and lowers ASCII letters byte by byte, without the locale, so other UTF-8
 * letters stay intact.
 */
#include "game/foundation/tools/Strings.h"

namespace game {

// Empty text counts as blank: there is no character to find.
bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

std::string ToLower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
  return lower;
}

}  // namespace game
