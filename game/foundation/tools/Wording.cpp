/*
 * Turns numbers, times, colours and marked-up text into what players read, and checks e-mail
 * addresses. Words that depend on the language come from the player's texts by key, while the
 * words for speed and range are returned as keys for the caller to look up. The functions keep no
 * state of their own, and most are short chains of arithmetic followed by Format. Several cut
 * fractions off where others round, so the results near a limit depend on which one is used.
 */
#include "game/foundation/tools/Wording.h"

#include <algorithm>
#include <cmath>
#include <regex>
#include <stdexcept>

#include "game/foundation/tools/Format.h"

namespace game {
namespace {

// The word of the highest threshold below the value, else the first word.
std::string_view WordFor(float value, std::initializer_list<std::pair<float, std::string_view>> words) {
  // Values at or below the first threshold get this word. The thresholds must rise, because the
  // last match wins, and a value equal to one stays below it: a speed of 200 is "slow".
  std::string_view found = words.begin()->second;
  for (const auto& [threshold, word] : words)
    if (threshold < value) found = word;
  return found;
}

}  // namespace

std::string ClipThousands(std::int64_t number) {
  // Cuts instead of rounding: 12999 gives "12K". Negative numbers are written out in full.
  return number > 9999 ? Formatter::SplitNumber(number / 1000) + "K" : Formatter::SplitNumber(number);
}

std::string SmartRound(double number) {
  // From 100 on, or with a fraction under 0.1, no decimal is shown: 7.05 gives "7".
  const bool isWhole = std::abs(number) >= 100 || std::abs(number - std::trunc(number)) < 0.1;
  if (isWhole) return Format("{0:F0}", number);
  constexpr std::string_view Key = "fractional_splitter";
  const std::string splitter = TextsOfPlayer()(Key);
  std::string text = Format("{0:0.#}", number);
  // Rounding can leave no point at all, as 6.97 becomes "7". If the lookup hands back the key
  // itself, a comma is used.
  if (const std::size_t point = text.find('.'); point != text.npos)
    text.replace(point, 1, splitter == Key ? "," : splitter);
  return text;
}

std::string ToRoman(int number) {
  if (number < 0 || number > 3999) throw std::out_of_range("insert value betwheen 1 and 3999");
  // The values must fall, with pairs such as 900 and 4 in their places, since the largest that
  // fits is taken each time: 1994 gives M, CM, XC, IV.
  constexpr std::pair<int, const char*> Signs[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                   {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                   {5, "V"},    {4, "IV"},   {1, "I"}};
  std::string roman;
  for (const auto& [value, sign] : Signs)
    for (; number >= value; number -= value) roman += sign;
  return roman;
}

std::string Percent(double part, double whole, std::string (*format)(double)) {
  // 1 of 8 is 12.5 percent. `whole` must not be 0.
  return format(part * 100 / whole) + "%";
}

// From 120 to 150 is 30 * 100 / 120, so 25. `from` must not be 0.
int PercentTo(double value, double from) { return RoundHalfEven((value - from) * 100 / from); }

bool EmailIsValid(std::string_view address) {
  constexpr std::size_t Longest = 254;
  // Built once, at the first call. The domain needs at least one dot, and only letters may follow
  // the last one.
  static const std::regex valid(
      R"re((?:[\w!#$%&'*+/=?^`{|}~-]+(?:\.[\w!#$%&'*+/=?^`{|}~-]+)*|"[^"]+")@(?:[a-z\d-]+\.)+[a-z]+)re",
      std::regex::icase);
  // The length is checked first, so the pattern never runs on longer text.
  return address.size() <= Longest && std::regex_match(address.begin(), address.end(), valid);
}

std::string MsToFormatedStringShort(std::int64_t milliseconds) {
  constexpr std::pair<std::int64_t, std::string_view> Units[] = {{86400, "time_pass_format_days"},
                                                                 {3600, "time_pass_format_hours"},
                                                                 {60, "time_pass_format_minutes"},
                                                                 {1, "time_pass_format_seconds"}};
  // Takes the first unit that fits at least once and drops the rest: 90 minutes are 1 hour. Less
  // than a second, or a negative time, falls through to "now".
  for (const auto& [seconds, key] : Units)
    if (const std::int64_t count = milliseconds / 1000 / seconds; count > 0) return Format(TextsOfPlayer()(key), count);
  return TextsOfPlayer()("time_pass_format_now");
}

double GetStartOfWeekDateTime(double utc) {
  constexpr double Day = 86400;
  // Day 0 gives 3, so its week began three days earlier. Day 4 gives 7 mod 7, which is 0: a Monday
  // is its own start.
  const double days = std::floor(utc / Day), sinceMonday = std::fmod(days + 3, 7);  // 1970 began on a Thursday
  return (days - sinceMonday) * Day;
}

std::string_view SpeedToString(float speed) {
  return WordFor(speed, {{0, "very_slow"}, {160, "slow"}, {200, "moderate"}, {220, "high"}, {250, "very_high"}});
}

std::string_view AttackRangeToString(float range) {
  return WordFor(range, {{0, "very_short"}, {300, "short"}, {450, "moderate"}, {700, "long"}, {800, "very_long"}});
}

Color HexToColor(std::uint32_t rrggbb) {
  // The shift comes before the mask: for 0xFF8000, green is 0xFF80 & 0xFF, which is 128.
  const auto channel = [&](int shift) { return static_cast<float>(rrggbb >> shift & 0xFF) / 255; };
  return {channel(16), channel(8), channel(0), 1};
}

std::string ColorToHex(const Color& color) {
  // The clamp keeps each channel to two hex digits. The fraction is cut off: 0.5 gives 127,
  // written 7F.
  const auto byte = [](float channel) { return static_cast<int>(std::clamp(channel, 0.f, 1.f) * 255); };
  return Format("#{0:X2}{1:X2}{2:X2}", byte(color.r), byte(color.g), byte(color.b));
}

std::string HtmlToRaw(std::string text) {
  for (std::size_t open = 0, close; (open = text.find('<', open)) != text.npos;) {
    // A "<" that is never closed stays, with everything after it.
    if ((close = text.find('>', open)) == text.npos) break;
    if (close == open + 1) {
      open = close;  // "<>" is no tag
    } else {
      // `open` stays put, since the text behind the tag has moved up to it and may begin with
      // another tag.
      text.erase(open, close + 1 - open);
    }
  }
  return text;
}

std::string ToColored(std::string_view text, const Color& color) {
  return Format("<color={0}>{1}</color>", ColorToHex(color), text);
}

std::string ToBold(std::string_view text) { return Format("<b>{0}</b>", text); }

std::string firstToUpper(std::string text) {
  // Only a to z change, so a first letter outside ASCII stays as it is.
  if (!text.empty() && text[0] >= 'a' && text[0] <= 'z') text[0] = static_cast<char>(text[0] - 'a' + 'A');
  return text;
}

// Halves go to the even number: 0.125 gives "12%".
std::string floatToPercentString(float share) { return Format("{0}%", RoundHalfEven(share * 100)); }

std::int64_t simplifyCurrency(std::int64_t amount) {
  // Grows until at most two digits are left in front: for 1234 the step becomes 100, as 1234 / 100
  // is 12.
  std::int64_t step = 1;
  while (std::abs(amount) / step >= 100) step *= 10;
  return simplifyCurrency(amount, step);
}

std::int64_t simplifyCurrency(std::int64_t amount, std::int64_t step) {
  // The remainder has the sign of the amount, so both directions work alike: -1234 with step 100
  // leaves -34, goes to -1200 and then to -1300.
  const std::int64_t rest = amount % step;
  return rest == 0 ? amount : amount - rest + (amount > 0 ? step : -step);
}

int getNumberMagnitude(std::int64_t number) { return static_cast<int>(std::to_string(number).size()); }

}  // namespace game
