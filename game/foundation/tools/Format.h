#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "game/foundation/Game.h"

namespace game {

// Fills a text like "Cause: {0}" with its arguments. "{0:F1}": one decimal; "{0:0.##}": up to two; "{0:D2}": at least
// two digits; "{0:X2}": the same in hexadecimal; "{0:N0}": with separators of thousands; "{0:P0}": percent. A
// placeholder without argument or with an unknown style stays.
std::string FormatWith(std::string_view text, std::span<const std::string> arguments);

// An argument as text: numbers as short as they can be, enums as their number.
std::string ToText(double number);
std::string ToText(float number);
template <class T> std::string ToText(const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return value ? "True" : "False";
  } else if constexpr (std::is_enum_v<T>) {
    return std::to_string(static_cast<std::underlying_type_t<T>>(value));
  } else if constexpr (std::integral<T>) {
    return std::to_string(value);
  } else {
    return std::string(value);
  }
}

template <class... A> std::string Format(std::string_view text, const A&... arguments) {
  return FormatWith(text, std::array<std::string, sizeof...(A)>{ToText(arguments)...});
}

// The player's texts by key, for units and separators. Locale sets it; until then a key is its own text.
std::function<std::string(std::string_view key)>& TextsOfPlayer();

struct Formatter {
  static std::string SplitNumber(std::int64_t number);  // "1 234 567", with the language's own separator
  static std::string SplitNumber(std::int64_t number, std::string_view delimiter);
};

struct DurationStyle {
  bool showLastZero = false;    // "1 h 0 min" instead of "1 h"
  bool showFractional = false;  // seconds with their fraction
  bool hoursMax = false;        // "25 h" instead of "1 d 1 h"
};
struct Converter {
  // At most two units, in the player's language.
  static std::string MsToFormatedString(std::int64_t milliseconds, DurationStyle style = {});
};

struct TimeUtils {
  static std::string GetMTimeStr(float seconds);     // "3:05", "62:05"
  static std::string GetHMSTimeStr(double seconds);  // "05:03:09", without whole days
};

}  // namespace game
