/*
 * Writes numbers, durations, colours and marked-up texts for people, and turns some of them back
 * into raw values. Much of it ends in Format, with patterns either fixed here or fetched by key
 * through TextsOfPlayer. A key that comes back unchanged means there is no translation, and the
 * separators then fall back to a default. The functions keep no state of their own, but their
 * results change with the language set there.
 */
#include "game/foundation/tools/Formatter.h"

#include <algorithm>
#include <cmath>
#include <regex>
#include <stdexcept>

#include "game/foundation/tools/Format.h"

namespace game {
namespace {

// That of the highest threshold below the value, else the first.
std::string_view WordFor(float value, std::initializer_list<std::pair<float, std::string_view>> words) {
  // Needs at least one word, and thresholds in rising order, as the last match wins. A value equal
  // to a threshold still gets the word before it: a speed of 200 is "slow".
  std::string_view found = words.begin()->second;
  for (const auto& [threshold, word] : words)
    if (threshold < value) found = word;
  return found;
}

}  // namespace

std::string Formatter::SplitNumber(std::int64_t number) {
  constexpr std::string_view Key = "number_splitter", NoBreakSpace = "\u00A0";
  const std::string splitter = TextsOfPlayer()(Key);
  return SplitNumber(number, splitter == Key ? NoBreakSpace : splitter);
}

std::string Formatter::SplitNumber(std::int64_t number, std::string_view delimiter) {
  return InThousands(std::to_string(number), delimiter);
}

std::string Formatter::ClipThousands(std::int64_t number) {
  // Cuts instead of rounding: 12999 gives "12K". Negative numbers are never shortened.
  return number > 9999 ? SplitNumber(number / 1000) + "K" : SplitNumber(number);
}

std::string Formatter::SmartRound(double number) {
  // Numbers from 100 on, and those less than 0.1 past a whole one, lose their decimals: 119.7
  // gives "120" and 7.05 gives "7".
  const bool isWhole = std::abs(number) >= 100 || std::abs(number - std::trunc(number)) < 0.1;
  if (isWhole) return Format("{0:F0}", number);
  constexpr std::string_view Key = "fractional_splitter";
  const std::string splitter = TextsOfPlayer()(Key);
  std::string text = Format("{0:0.#}", number);
  // 7.97 rounds to "8" and has no point left to replace.
  if (const std::size_t point = text.find('.'); point != text.npos)
    text.replace(point, 1, splitter == Key ? "," : splitter);
  return text;
}

std::string Formatter::ToRoman(int number) {
  if (number < 0 || number > 3999) throw std::out_of_range("insert value betwheen 1 and 3999");
  // Falling order with the subtractive pairs in between lets the loop simply take the largest sign
  // that fits: 1994 gives M, then CM for 994, XC for 94 and IV for 4.
  constexpr std::pair<int, const char*> Signs[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                   {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                   {5, "V"},    {4, "IV"},   {1, "I"}};
  std::string roman;
  for (const auto& [value, sign] : Signs)
    for (; number >= value; number -= value) roman += sign;
  return roman;
}

// The share is already times 100 when it reaches `format`, so 1 of 8 arrives as 12.5.
std::string Formatter::Percent(double part, double whole, std::string (*format)(double)) {
  return format(part * 100 / whole) + "%";
}

int Formatter::PercentTo(double value, double from) { return RoundHalfEven((value - from) * 100 / from); }

bool Formatter::EmailIsValid(std::string_view address) {
  constexpr std::size_t Longest = 254;
  // Built once and kept, since compiling a pattern is costly. The domain needs at least one dot,
  // and its last part may hold letters only.
  static const std::regex valid(
      R"re((?:[\w!#$%&'*+/=?^`{|}~-]+(?:\.[\w!#$%&'*+/=?^`{|}~-]+)*|"[^"]+")@(?:[a-z\d-]+\.)+[a-z]+)re",
      std::regex::icase);
  // The length is checked first, so the pattern never runs on longer texts.
  return address.size() <= Longest && std::regex_match(address.begin(), address.end(), valid);
}

std::string Converter::MsToFormatedString(std::int64_t milliseconds, DurationStyle style) {
  const std::int64_t all = std::max<std::int64_t>(milliseconds, 0) / 1000;
  const std::int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
  std::string text;
  const auto show = [&text](std::string_view unit, auto number) {
    text += (text.empty() ? "" : " ") + Format(TextsOfPlayer()(unit), number);
  };

  // With hoursMax the days stay inside the hours, and 1 day and 1 hour become 25 hours.
  const bool hasDays = days > 0 && !style.hoursMax;
  if (hasDays) show("formated_days", days);
  // hoursMax also forces the hours at zero, so five minutes then show as 0 hours and 5 minutes.
  const bool hasHours = hours > 0 || style.hoursMax || (hasDays && style.showLastZero);
  if (hasHours) show("formated_hours", style.hoursMax ? all / 3600 : hours);
  if (hasDays) return text;
  const bool hasMinutes = minutes > 0 || (hasHours && style.showLastZero);
  if (hasMinutes) show("formated_minutes", minutes);
  if (hasHours) return text;

  const auto rest = static_cast<float>(std::max<std::int64_t>(milliseconds, 0) % 1000) / 1000;
  // Fractions appear only while no minutes are shown; 5 minutes and 1.5 seconds give whole
  // seconds.
  if (!hasMinutes && style.showFractional) {
    if (seconds > 0 || rest > 0) show("formated_seconds", static_cast<float>(seconds) + rest);
  } else if (seconds > 0 || !hasMinutes || style.showLastZero) {
    show("formated_seconds", seconds);
  }
  return text;
}

std::string Converter::MsToFormatedStringShort(std::int64_t milliseconds) {
  constexpr std::pair<std::int64_t, std::string_view> Units[] = {{86400, "time_pass_format_days"},
                                                                 {3600, "time_pass_format_hours"},
                                                                 {60, "time_pass_format_minutes"},
                                                                 {1, "time_pass_format_seconds"}};
  // Goes from the largest unit down and shows the first that fits at least once, dropping the
  // rest: 50 hours are 2 days. Less than a second, or a negative time, falls through to the text
  // for now.
  for (const auto& [seconds, key] : Units)
    if (const std::int64_t count = milliseconds / 1000 / seconds; count > 0) return Format(TextsOfPlayer()(key), count);
  return TextsOfPlayer()("time_pass_format_now");
}

double Converter::GetStartOfWeekDateTime(double utc) {
  constexpr double Day = 86400;
  // Day 0 is three days after a Monday, hence + 3. Day 10 gives 13 modulo 7 = 6, so its week began
  // on day 4.
  const double days = std::floor(utc / Day), sinceMonday = std::fmod(days + 3, 7);  // 1970 began on a Thursday
  return (days - sinceMonday) * Day;
}

std::string_view Converter::SpeedToString(float speed) {
  return WordFor(speed, {{0, "very_slow"}, {160, "slow"}, {200, "moderate"}, {220, "high"}, {250, "very_high"}});
}

std::string_view Converter::AttackRangeToString(float range) {
  return WordFor(range, {{0, "very_short"}, {300, "short"}, {450, "moderate"}, {700, "long"}, {800, "very_long"}});
}

Color Converter::HexToColor(std::uint32_t rrggbb) {
  const auto channel = [&](int shift) { return static_cast<float>(rrggbb >> shift & 0xFF) / 255; };
  return {channel(16), channel(8), channel(0), 1};
}

std::string Converter::ColorToHex(const Color& color) {
  // Clamping keeps each channel at two hexadecimal digits. The alpha is not written.
  const auto byte = [](float channel) { return static_cast<int>(std::clamp(channel, 0.f, 1.f) * 255); };
  return Format("#{0:X2}{1:X2}{2:X2}", byte(color.r), byte(color.g), byte(color.b));
}

std::string Converter::HtmlToRaw(std::string text) {
  for (std::size_t open = 0, close; (open = text.find('<', open)) != text.npos;) {
    if ((close = text.find('>', open)) == text.npos) break;
    if (close == open + 1) {
      open = close;  // "<>" is no tag
    } else {
      // `open` stays where it is, because the text behind the tag has moved up to it. A "<"
      // without any ">" behind it ends the loop and is kept with the rest.
      text.erase(open, close + 1 - open);
    }
  }
  return text;
}

std::string TimeUtils::GetMTimeStr(float seconds) {
  const int whole = ToInt(seconds);
  return Format("{0}:{1:D2}", whole / 60, whole % 60);
}

std::string TimeUtils::GetHMSTimeStr(double seconds) {
  const int whole = std::abs(ToInt(seconds));
  return Format("{0:D2}:{1:D2}:{2:D2}", whole / 3600 % 24, whole / 60 % 60, whole % 60);
}

std::string StringUtils::ToColored(std::string_view text, const Color& color) {
  return Format("<color={0}>{1}</color>", Converter::ColorToHex(color), text);
}

std::string StringUtils::ToBold(std::string_view text) { return Format("<b>{0}</b>", text); }

std::string Utils::firstToUpper(std::string text) {
  // Changes only a to z; other first characters, such as accented letters, stay as they are.
  if (!text.empty() && text[0] >= 'a' && text[0] <= 'z') text[0] = static_cast<char>(text[0] - 'a' + 'A');
  return text;
}

int Utils::floatToPercent(float share) { return RoundHalfEven(share * 100); }

std::string Utils::floatToPercentString(float share) { return Format("{0}%", floatToPercent(share)); }

std::int64_t Utils::simplifyCurrency(std::int64_t amount) {
  // Grows until at most two digits are left above it: 1234 gives a step of 100, while amounts
  // below 100 keep a step of 1 and stay unchanged.
  std::int64_t step = 1;
  while (std::abs(amount) / step >= 100) step *= 10;
  return simplifyCurrency(amount, step);
}

std::int64_t Utils::simplifyCurrency(std::int64_t amount, std::int64_t step) {
  // The rest has the sign of the amount, so taking it away always moves towards 0, and one step is
  // then added away from it: -1234 goes to -1200, then to -1300. The step must not be 0.
  const std::int64_t rest = amount % step;
  return rest == 0 ? amount : amount - rest + (amount > 0 ? step : -step);
}

int Utils::getNumberMagnitude(std::int64_t number) { return static_cast<int>(std::to_string(number).size()); }

}  // namespace game
