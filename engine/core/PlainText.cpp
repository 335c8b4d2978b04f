#include "engine/core/PlainText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>

namespace engine {

namespace {

char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter; }

}  // namespace

std::string ToLowerCase(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), Lower);
  return lower;
}

bool IsSameIgnoringCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

template <class T> std::optional<T> ParseNumber(std::string_view text) {
  T number{};
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) return std::nullopt;
  if constexpr (std::is_floating_point_v<T>) {
    if (!std::isfinite(number)) return std::nullopt;
  }
  return number;
}
template std::optional<int> ParseNumber(std::string_view text);
template std::optional<std::int64_t> ParseNumber(std::string_view text);
template std::optional<std::uint16_t> ParseNumber(std::string_view text);
template std::optional<float> ParseNumber(std::string_view text);
template std::optional<double> ParseNumber(std::string_view text);

std::optional<Color> ParseColor(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  std::uint32_t digits = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data() + 1, end, digits, 16);
  if (error != std::errc() || stop != end) return std::nullopt;
  if (text.size() == 7) digits = digits << 8 | 255;
  const auto part = [&](int shift) { return static_cast<float>(digits >> shift & 255) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

}  // namespace engine
