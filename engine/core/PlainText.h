#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

// Texts that programs read: names, keys, numbers. For those that people read see engine/ui/Text.h.
namespace engine {

// Only A to Z change.
std::string ToLowerCase(std::string_view text);
bool IsSameIgnoringCase(std::string_view a, std::string_view b);

// The whole text must be a number that fits into T: int, std::int64_t, std::uint16_t, float or double. Always finite.
template <class T> std::optional<T> ParseNumber(std::string_view text);

// "#RRGGBB" or "#RRGGBBAA".
std::optional<Color> ParseColor(std::string_view text);

}  // namespace engine
