#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include "game/foundation/Game.h"

namespace game {

// "Cause: {0}" with its arguments. "{0:F1}": one decimal; "{0:X2}": two hexadecimal digits. Without an argument it stays.
template <class... A> std::string Format(std::string_view text, const A&... arguments);
std::string FormatWith(std::string_view text, std::span<const std::string> arguments);

struct Formatter {
  static std::string SplitNumber(std::int64_t number);  // "1 234 567", with the language's own separator
};
struct Converter {
  static std::string MsToFormatedString(std::int64_t milliseconds);  // at most two units, in the player's language
  static void UnloadLocales();                                       // the language has changed
};
struct TimeUtils {
  static std::string GetMTimeStr(float seconds);  // "3:05", "62:05"
};

}  // namespace game
