/*
 * Tests how numbers, durations, addresses, words and colours are written. Tests that depend on the
 * player's texts open a TestScene first and either expect the defaults or put in a small language
 * of their own. Larger groups are tables of results and wanted texts, checked in one loop, so a
 * new case is usually just one more row.
 */
#include "game/foundation/tools/Formatter.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/testing/TestScene.h"
#include "game/foundation/tools/Format.h"

namespace game {
namespace {

TEST(Formatter, SplitsNumbers) {
  EXPECT_EQ(Formatter::SplitNumber(123, " "), "123");
  EXPECT_EQ(Formatter::SplitNumber(1000, "."), "1.000");
  EXPECT_EQ(Formatter::SplitNumber(1234567, " "), "1 234 567");
  // The minus sign does not count as a digit, or a delimiter would follow it directly.
  EXPECT_EQ(Formatter::SplitNumber(-123456, " "), "-123 456");
}

TEST(Formatter, ShowsDurationsInTheLanguageOfThePlayer) {
  TestScene scene;
  EXPECT_EQ(Formatter::SplitNumber(1000), "1\u00A0000");
  // Stands in for a language: an apostrophe as the splitter, and each unit as the number with one
  // letter behind it.
  TextsOfPlayer() = [](std::string_view key) {
    if (key == "number_splitter") return std::string("'");
    return "{0}" + std::string(key.substr(9, 1));  // "formated_days": "{0}d"
  };
  EXPECT_EQ(Formatter::SplitNumber(1000), "1'000");

  constexpr std::int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
  // The cases sit around the places where a unit appears or vanishes: zeros in the middle, a last
  // zero with and without showLastZero, negative time, and zero with fractions, which gives an
  // empty text.
  const std::tuple<std::int64_t, DurationStyle, const char*> cases[] = {
      {2 * Day + 5 * Hour + Minute, {}, "2d 5h"},
      {Day + Second, {}, "1d"},
      {Day + Second, {.showLastZero = true}, "1d 0h"},
      {Day + Hour + Minute + Second, {.hoursMax = true}, "25h 1m"},
      {Hour + 30 * Second, {}, "1h"},
      {Hour + 30 * Second, {.showLastZero = true}, "1h 0m"},
      {5 * Minute, {}, "5m"},
      {5 * Minute + Second, {}, "5m 1s"},
      {45 * Second, {}, "45s"},
      {0, {}, "0s"},
      {-Day, {}, "0s"},
      {1500, {.showFractional = true}, "1.5s"},
      {0, {.showFractional = true}, ""},
  };
  for (const auto& [duration, style, text] : cases) EXPECT_EQ(Converter::MsToFormatedString(duration, style), text);
}

TEST(Formatter, ShowsMinutes) {
  EXPECT_EQ(TimeUtils::GetMTimeStr(65), "1:05");
  // There is no unit for hours here, so the minutes pass 60.
  EXPECT_EQ(TimeUtils::GetMTimeStr(3725.9f), "62:05");
}

TEST(Formatter, WritesNumbersForPeople) {
  TestScene scene;
  // No language is set in this test, so the no-break space and the comma are the defaults. Results
  // that are numbers go through to_string to fit into the same table. 7.25 and 0.405 are halves
  // that go to the even digit, giving 7,2 and 40%.
  const std::pair<std::string, const char*> cases[] = {
      {Formatter::ClipThousands(9999), "9\u00A0999"},
      {Formatter::ClipThousands(1234567), "1\u00A0234K"},
      {Formatter::SmartRound(7.05), "7"},
      {Formatter::SmartRound(7.25), "7,2"},
      {Formatter::SmartRound(-0.5), "-0,5"},
      {Formatter::SmartRound(119.7), "120"},
      {Formatter::ToRoman(0), ""},
      {Formatter::ToRoman(1994), "MCMXCIV"},
      {Formatter::ToRoman(3999), "MMMCMXCIX"},
      {Formatter::Percent(1, 8), "12,5%"},
      {std::to_string(Formatter::PercentTo(150, 200)), "-25"},
      {Utils::floatToPercentString(0.405f), "40%"},
      {std::to_string(Utils::simplifyCurrency(1234)), "1300"},
      {std::to_string(Utils::simplifyCurrency(-1234)), "-1300"},
      {std::to_string(Utils::simplifyCurrency(30, 25)), "50"},
      {std::to_string(Utils::getNumberMagnitude(-100)), "4"},
      {Utils::firstToUpper("ready"), "Ready"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
  // The first number above the range; 3999 in the table is the last one inside it.
  EXPECT_THROW(Formatter::ToRoman(4000), std::out_of_range);
}

TEST(Formatter, KnowsAddresses) {
  // Covers signs and dots in the name, a hyphen and a digit in the domain, and a quoted name with
  // a space.
  for (const char* valid : {"ann@example.org", "Ann.O'Neil+games@mail.example-1.net", "\"two words\"@example.org"})
    EXPECT_TRUE(Formatter::EmailIsValid(valid)) << valid;
  // Among these are a domain without a dot, a dot at the start, two dots in a row, a digit in the
  // last part and a missing name.
  for (const char* wrong :
       {"", "ann", "ann@example", ".ann@example.org", "a..n@example.org", "ann@example.o1", "@a.org"})
    EXPECT_FALSE(Formatter::EmailIsValid(wrong)) << wrong;
}

TEST(Converter, FindsWordsTimesAndColours) {
  TestScene scene;
  constexpr std::int64_t Hour = 3600'000;
  constexpr double Day = 86400;
  // 200 and 201 lie on both sides of a threshold, which itself still belongs to the lower word.
  // Without a language the duration texts are bare keys with no placeholder, so the count does not
  // show and only the choice of unit is tested. In the HTML case the lone "<" runs on to the next
  // ">", so both vanish together with what lies between.
  const std::pair<std::string, const char*> cases[] = {
      {std::string(Converter::SpeedToString(0)), "very_slow"},
      {std::string(Converter::SpeedToString(200)), "slow"},
      {std::string(Converter::SpeedToString(201)), "moderate"},
      {std::string(Converter::AttackRangeToString(2000)), "very_long"},
      {Converter::MsToFormatedStringShort(50 * Hour), "time_pass_format_days"},
      {Converter::MsToFormatedStringShort(Hour - 1), "time_pass_format_minutes"},
      {Converter::MsToFormatedStringShort(999), "time_pass_format_now"},
      {Converter::ColorToHex(Converter::HexToColor(0xFF8000)), "#FF8000"},
      {Converter::HtmlToRaw("<b>one</b> < <i>two"), "one two"},
      {StringUtils::ToColored(StringUtils::ToBold("go"), {1, 0, 0, 1}), "<color=#FF0000><b>go</b></color>"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
  EXPECT_EQ(Converter::GetStartOfWeekDateTime(4 * Day), 4 * Day) << "the first Monday of 1970";
  // The last second of the Sunday after, which must still lead back to the same Monday.
  EXPECT_EQ(Converter::GetStartOfWeekDateTime(11 * Day - 1), 4 * Day);
}

}  // namespace
}  // namespace game
