// How numbers, times and colours are written for people. Format.h has more of that.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

std::string ClipThousands(std::int64_t number);  // "9 999", "12K"
std::string SmartRound(double number);           // "7", "7,5" with the language's decimal sign, "120"
std::string ToRoman(int number);                 // 0: "". Throws below 0 and above 3999
std::string Percent(double part, double whole, std::string (*format)(double) = SmartRound);  // "12,5%"
int PercentTo(double value, double from);            // by how many percent `value` is above `from`
std::string floatToPercentString(float share);       // "40%"
std::int64_t simplifyCurrency(std::int64_t amount);  // rounded away from 0 to two digits: 1234 gives 1300
std::int64_t simplifyCurrency(std::int64_t amount, std::int64_t step);
int getNumberMagnitude(std::int64_t number);  // how many characters it has, with its minus sign

std::string MsToFormatedStringShort(std::int64_t milliseconds);  // how long ago something was, in the largest unit
double GetStartOfWeekDateTime(double utc);                       // Monday, 0:00

// The key of a word for the number, like "high".
std::string_view SpeedToString(float speed);
std::string_view AttackRangeToString(float range);

Color HexToColor(std::uint32_t rrggbb);
std::string ColorToHex(const Color& color);  // "#FF8000"

// ToColored and ToBold add tags for a Text component, HtmlToRaw removes them.
std::string ToColored(std::string_view text, const Color& color);
std::string ToBold(std::string_view text);
std::string HtmlToRaw(std::string text);

std::string firstToUpper(std::string text);
bool EmailIsValid(std::string_view address);

}  // namespace game
