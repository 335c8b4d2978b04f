#include "game/foundation/tools/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <optional>

#include "engine/core/Engine.h"
#include "engine/core/Math.h"
#include "engine/core/PlainText.h"

namespace game {
namespace {

std::string Decimals(double number, int count) {
  std::array<char, 512> text;
  return {text.data(), static_cast<std::size_t>(std::snprintf(text.data(), text.size(), "%.*f", count, number))};
}

std::string WholeNumber(std::string_view value, char kind, int digits) {
  const auto number = ReadNumber<std::int64_t>(value);
  if (!number) return std::string(value);
  std::array<char, 128> text;
  const char* pattern = kind == 'X' ? "%0*llX" : "%0*lld";
  const int width = digits + (kind == 'D' && *number < 0);
  return {text.data(), static_cast<std::size_t>(
                           std::snprintf(text.data(), text.size(), pattern, width, static_cast<long long>(*number)))};
}

// "0.##": as many decimals as there are signs behind the point, without closing zeros.
std::string UpTo(double number, std::size_t decimals) {
  std::string text = Decimals(number, static_cast<int>(decimals));
  if (decimals > 0) text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

std::optional<std::string> Styled(const std::string& value, std::string_view style) {
  if (style.empty()) return value;
  if (style.starts_with("0.#") && style.find_first_not_of('#', 2) == style.npos && style.size() < 12) {
    const auto number = ReadNumber<double>(value);
    return number ? UpTo(*number, style.size() - 2) : value;
  }
  const auto digits = style.size() == 1 ? 0 : ReadNumber<unsigned>(style.substr(1));
  if (!digits || *digits > 20) return std::nullopt;
  const int count = static_cast<int>(*digits);
  if (style[0] == 'D' || style[0] == 'X') return WholeNumber(value, style[0], count);
  const auto number = ReadNumber<double>(value);
  if (!number) return value;
  switch (style[0]) {
    case 'F': return Decimals(*number, count);
    case 'N': return InThousands(Decimals(*number, count), ",");
    case 'P': return Decimals(*number * 100, count) + "%";
    default: return std::nullopt;
  }
}

// What stands for "0" or "0:F1"; nothing when there is no such argument or style.
std::optional<std::string> Filled(std::string_view placeholder, std::span<const std::string> arguments) {
  const std::size_t colon = std::min(placeholder.find(':'), placeholder.size());
  const auto index = ReadNumber<std::size_t>(placeholder.substr(0, colon));
  if (!index || *index >= arguments.size()) return std::nullopt;
  return Styled(arguments[*index], placeholder.substr(std::min(colon + 1, placeholder.size())));
}

template <class T> std::string Shortest(T number) {
  std::array<char, 64> text;
  const bool isUsual =
      number == 0 || (std::abs(number) >= T(1e-6) && std::abs(number) < T(1e15));  // "100000", not "1e+05"
  const auto format = isUsual ? std::chars_format::fixed : std::chars_format::general;
  return {text.data(), std::to_chars(text.data(), text.data() + text.size(), number, format).ptr};
}

}  // namespace

std::string InThousands(std::string number, std::string_view delimiter) {
  const std::size_t point = std::min(number.find('.'), number.size()), start = number.starts_with('-') ? 1 : 0;
  for (std::size_t i = point; i > start + 3; i -= 3) number.insert(i - 3, delimiter);
  return number;
}

std::string ToText(double number) { return Shortest(number); }
std::string ToText(float number) { return Shortest(number); }

std::string FormatWith(std::string_view text, std::span<const std::string> arguments) {
  std::string result;
  result.reserve(text.size() + 16);
  while (!text.empty()) {
    const std::size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) break;
    const auto filled = Filled(text.substr(open + 1, close - open - 1), arguments);
    result.append(text.substr(0, filled ? open : open + 1));
    if (filled) result.append(*filled);
    text.remove_prefix(filled ? close + 1 : open + 1);
  }
  return result.append(text);
}

std::function<std::string(std::string_view key)>& TextsOfPlayer() {
  struct Source {
    std::function<std::string(std::string_view)> find = [](std::string_view key) { return std::string(key); };
  };
  static Global<Source> source;
  return source->find;
}

}  // namespace game
