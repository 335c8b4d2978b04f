#pragma once
#include <charconv>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

// Texts that programs read: names, keys, numbers. For those that people read see engine/ui/Text.h.
namespace engine {

std::string ToLower(std::string_view text);  // only A to Z change
bool IsSameIgnoringCase(std::string_view a, std::string_view b);
bool IsBlank(std::string_view text);  // nothing but white space

// None: it isn't a finite number, or there is something else besides.
template <class T> std::optional<T> ReadNumber(std::string_view text) {
  T number{};
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) return std::nullopt;
  if constexpr (std::is_floating_point_v<T>) {
    if (!std::isfinite(number)) return std::nullopt;
  }
  return number;
}

// "#RRGGBB" or "#RRGGBBAA".
std::optional<Color> ReadColor(std::string_view text);

}  // namespace engine
