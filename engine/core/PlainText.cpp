#include "engine/core/PlainText.h"

#include <algorithm>
#include <cstdint>

namespace engine {

namespace {

char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter; }

}  // namespace

std::string ToLower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), Lower);
  return lower;
}

bool IsSameIgnoringCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

std::optional<Color> ReadColor(std::string_view text) {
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
