/*
 * Turns numbers, durations and texts with placeholders into text for display. FormatWith looks for
 * braces, Filled picks the argument and Styled writes it in the wanted style; when either finds
 * nothing fitting, the placeholder stays. Arguments arrive as text, so the number styles read them
 * back first. Units and separators come through TextsOfPlayer, one shared function that must be
 * set before the player's language can show.
 */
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
  // Room for the longest double, 309 digits, with its sign, point and the 20 decimals that Styled
  // allows at most.
  std::array<char, 512> text;
  return {text.data(), static_cast<std::size_t>(std::snprintf(text.data(), text.size(), "%.*f", count, number))};
}

std::string WholeNumber(std::string_view value, char kind, int digits) {
  const auto number = ReadNumber<std::int64_t>(value);
  if (!number) return std::string(value);
  std::array<char, 128> text;
  const char* pattern = kind == 'X' ? "%0*llX" : "%0*lld";
  // The minus sign takes up one character of the width, so -7 with D2 needs a width of 3 to become
  // "-07".
  const int width = digits + (kind == 'D' && *number < 0);
  return {text.data(), static_cast<std::size_t>(
                           std::snprintf(text.data(), text.size(), pattern, width, static_cast<long long>(*number)))};
}

std::string InThousands(std::string number, std::string_view delimiter) {
  const std::size_t point = std::min(number.find('.'), number.size()), start = number.starts_with('-') ? 1 : 0;
  // Goes from the right, so an insertion never moves the places still to come: 1234567 gets its
  // delimiters at 4, then at 1. Starting behind the minus sign keeps "-123" from becoming "-,123".
  for (std::size_t i = point; i > start + 3; i -= 3) number.insert(i - 3, delimiter);
  return number;
}

// "0.##": as many decimals as there are signs behind the point, without trailing zeros.
std::string UpTo(double number, std::size_t decimals) {
  std::string text = Decimals(number, static_cast<int>(decimals));
  // Without decimals the zeros belong to the number itself, and "100" would shrink to "1". With
  // two, "100.00" becomes "100." here and loses its point below.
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
  // A letter alone, like "F", means no digits.
  const auto digits = style.size() == 1 ? 0 : ReadNumber<unsigned>(style.substr(1));
  // The limit also keeps the result within the fixed buffers of Decimals and WholeNumber.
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

// The text for a placeholder like "0" or "0:F1"; none: there is no such argument or style.
std::optional<std::string> Filled(std::string_view placeholder, std::span<const std::string> arguments) {
  const std::size_t colon = std::min(placeholder.find(':'), placeholder.size());
  const auto index = ReadNumber<std::size_t>(placeholder.substr(0, colon));
  if (!index || *index >= arguments.size()) return std::nullopt;
  // Without a colon, colon + 1 lies behind the end, where substr would throw; the limit makes that
  // an empty style.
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

std::string ToText(double number) { return Shortest(number); }
std::string ToText(float number) { return Shortest(number); }

// Moves through the text once and appends to the result, so braces inside an argument are never
// filled in turn.
std::string FormatWith(std::string_view text, std::span<const std::string> arguments) {
  std::string result;
  result.reserve(text.size() + 16);
  while (!text.empty()) {
    const std::size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) break;
    const auto filled = Filled(text.substr(open + 1, close - open - 1), arguments);
    // When nothing fits, only the opening brace is copied and the search goes on right behind it.
    // That way "{x {0}" still gets its inner placeholder filled.
    result.append(text.substr(0, filled ? open : open + 1));
    if (filled) result.append(*filled);
    text.remove_prefix(filled ? close + 1 : open + 1);
  }
  return result.append(text);
}

// Returns a reference, so assigning to it replaces the source for later calls. Callers detect a
// missing text by getting their own key back.
std::function<std::string(std::string_view key)>& TextsOfPlayer() {
  struct Source {
    std::function<std::string(std::string_view)> find = [](std::string_view key) { return std::string(key); };
  };
  static Global<Source> source;
  return source->find;
}

std::string Formatter::SplitNumber(std::int64_t number) {
  constexpr std::string_view Key = "number_splitter", NoBreakSpace = "\u00A0";
  const std::string splitter = TextsOfPlayer()(Key);
  return SplitNumber(number, splitter == Key ? NoBreakSpace : splitter);
}

std::string Formatter::SplitNumber(std::int64_t number, std::string_view delimiter) {
  return InThousands(std::to_string(number), delimiter);
}

std::string Converter::MsToFormatedString(std::int64_t milliseconds, DurationStyle style) {
  // Negative durations count as zero, and parts of a second are cut off.
  const std::int64_t all = std::max<std::int64_t>(milliseconds, 0) / 1000;
  const std::int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
  std::string text;
  const auto show = [&text](std::string_view unit, auto number) {
    text += (text.empty() ? "" : " ") + Format(TextsOfPlayer()(unit), number);
  };

  const bool hasDays = days > 0 && !style.hoursMax;
  if (hasDays) show("formated_days", days);
  const bool hasHours = hours > 0 || style.hoursMax || (hasDays && style.showLastZero);
  if (hasHours) show("formated_hours", style.hoursMax ? all / 3600 : hours);
  // Leaving here, and again after the minutes, is what limits the result to two units: 2 days, 5
  // hours and 1 minute end as days and hours.
  if (hasDays) return text;
  const bool hasMinutes = minutes > 0 || (hasHours && style.showLastZero);
  if (hasMinutes) show("formated_minutes", minutes);
  if (hasHours) return text;

  const auto rest = static_cast<float>(std::max<std::int64_t>(milliseconds, 0) % 1000) / 1000;
  if (!hasMinutes && style.showFractional) {
    // With fractions, a duration of zero gives an empty text; the branch below shows zero seconds
    // instead.
    if (seconds > 0 || rest > 0) show("formated_seconds", static_cast<float>(seconds) + rest);
  } else if (seconds > 0 || !hasMinutes || style.showLastZero) {
    show("formated_seconds", seconds);
  }
  return text;
}

std::string TimeUtils::GetMTimeStr(float seconds) {
  const int whole = ToInt(seconds);
  return Format("{0}:{1:D2}", whole / 60, whole % 60);
}

std::string TimeUtils::GetHMSTimeStr(double seconds) {
  // The sign is dropped, so -5 and 5 seconds look the same.
  const int whole = std::abs(ToInt(seconds));
  return Format("{0:D2}:{1:D2}:{2:D2}", whole / 3600 % 24, whole / 60 % 60, whole % 60);
}

}  // namespace game
