// Numbers, times and colours as people read them.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct Formatter {
  static std::string SplitNumber(std::int64_t number);  // "1 234 567", with the language's own separator
  static std::string SplitNumber(std::int64_t number, std::string_view delimiter);
  static std::string ClipThousands(std::int64_t number);  // "9 999", "12K"
  static std::string SmartRound(double number);           // "7", "7,5" with the language's own sign, "120"
  static std::string ToRoman(int number);                 // 0: "". Throws below that and above 3999
  static std::string Percent(double part, double whole, std::string (*format)(double) = SmartRound);  // "12,5%"
  static int PercentTo(double value, double from);  // by how many percent it is above that
  static bool EmailIsValid(std::string_view address);
};

struct DurationStyle {
  bool showLastZero = false;    // "1 h 0 min" instead of "1 h"
  bool showFractional = false;  // seconds with their fraction
  bool hoursMax = false;        // "25 h" instead of "1 d 1 h"
};
struct Converter {
  // At most two units, in the player's language.
  static std::string MsToFormatedString(std::int64_t milliseconds, DurationStyle style = {});
  static std::string MsToFormatedStringShort(std::int64_t milliseconds);  // since then: one unit, or "just now"
  static double GetStartOfWeekDateTime(double utc);                       // Monday, 0:00

  // Keys of words.
  static std::string_view SpeedToString(float speed);
  static std::string_view AttackRangeToString(float range);

  static Color HexToColor(std::uint32_t rrggbb);
  static std::string ColorToHex(const Color& color);  // "#FF8000"
  static std::string HtmlToRaw(std::string text);     // without its tags
};

struct TimeUtils {
  static std::string GetMTimeStr(float seconds);     // "3:05", "62:05"
  static std::string GetHMSTimeStr(double seconds);  // "05:03:09", without whole days
};

// What a Text shows in that way.
struct StringUtils {
  static std::string ToColored(std::string_view text, const Color& color);
  static std::string ToBold(std::string_view text);
};

struct Utils {
  static std::string firstToUpper(std::string text);
  static int floatToPercent(float share);                     // rounded, halves to even
  static std::string floatToPercentString(float share);       // "40%"
  static std::int64_t simplifyCurrency(std::int64_t amount);  // away from 0 to two digits and zeros: 1234 gives 1300
  static std::int64_t simplifyCurrency(std::int64_t amount, std::int64_t step);
  static int getNumberMagnitude(std::int64_t number);  // how long it is, its minus sign included
};

}  // namespace game
