#pragma once
#include <charconv>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

// Texts as programs read them: words, letters, numbers. For how people see them look into engine/ui/Text.h.
namespace engine {

std::string ToLower(std::string_view text);  // only A to Z change
bool IsSameIgnoringCase(std::string_view a, std::string_view b);
bool IsBlank(std::string_view text);  // nothing but white space

// None, unless the whole text is one finite number.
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

// The words between white space. One in `quote` signs may have white space inside; the signs are left out.
std::vector<std::string> WordsIn(std::string_view text, char quote = '\0');

// Gives the letters, and ends after `limit` of them. What isn't UTF-8 becomes �.
std::u32string FromUtf8(std::string_view utf8, std::size_t limit = std::string_view::npos);
std::string ToUtf8(std::u32string_view letters);
std::u16string ToUtf16(std::string_view utf8);

// Reads "#RRGGBB" or "#RRGGBBAA".
std::optional<Color> ReadColor(std::string_view text);

}  // namespace engine
