/*
 * Tests the filling of placeholders, the splitting of numbers and the texts for durations and
 * times. The durations run with a made-up language put into TextsOfPlayer, so the expected texts
 * depend on no real translation.
 */
#include "game/foundation/tools/Format.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

TEST(Format, FillsPlaceholders) {
  // The second argument looks like a placeholder itself and must come out untouched.
  EXPECT_EQ(Format("{0} hit {1} for {2}", "Ann", std::string("{0}"), 12.5f), "Ann hit {0} for 12.5");
  // Four placeholders that have to stay: no such argument, no number, an unknown style and no
  // closing brace.
  EXPECT_EQ(Format("{1} {x} {0:Q} {0", 1), "{1} {x} {0:Q} {0");
  // The values are doubles, so 7 has to arrive as "7" for D2 to read it as a whole number. 2.25 is
  // exact in binary and shows that a half goes to the even digit.
  const std::tuple<const char*, double, const char*> styles[] = {
      {"{0:F1}", 2.25, "2.2"},      {"{0:F2}", 2, "2.00"},     {"{0:0.##}", 2.5, "2.5"},
      {"{0:0.##}", 100, "100"},     {"{0:P0}", 1.5, "150%"},   {"{0:D2}", 7, "07"},
      {"{0:D2}", -7, "-07"},        {"{0:X2}", 10, "0A"},      {"{0:N0}", 1234567, "1,234,567"},
      {"{0:N1}", -999.5, "-999.5"}, {"{0}", 100000, "100000"}, {"{0}", 0.0001, "0.0001"},
  };
  for (const auto& [text, value, result] : styles) EXPECT_EQ(Format(text, value), result);
}

TEST(Format, SplitsNumbers) {
  EXPECT_EQ(Formatter::SplitNumber(123, " "), "123");
  EXPECT_EQ(Formatter::SplitNumber(1000, "."), "1.000");
  EXPECT_EQ(Formatter::SplitNumber(1234567, " "), "1 234 567");
  EXPECT_EQ(Formatter::SplitNumber(-123456, " "), "-123 456");
}

TEST(Format, ShowsDurationsInTheLanguageOfThePlayer) {
  TestScene scene;
  // No language is set yet, so the key comes back and the no-break space stands in.
  EXPECT_EQ(Formatter::SplitNumber(1000), "1\u00A0000");
  TextsOfPlayer() = [](std::string_view key) {
    if (key == "number_splitter") return std::string("'");
    // "formated_" has nine characters, so the one at index 9 is the first letter of the unit.
    return "{0}" + std::string(key.substr(9, 1));  // "formated_days": "{0}d"
  };
  EXPECT_EQ(Formatter::SplitNumber(1000), "1'000");

  constexpr std::int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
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

TEST(Format, ShowsMinutes) {
  EXPECT_EQ(TimeUtils::GetMTimeStr(65), "1:05");
  // 3725 seconds are 62 minutes and 5 seconds: minutes go on past 60, and the fraction is dropped.
  EXPECT_EQ(TimeUtils::GetMTimeStr(3725.9f), "62:05");
  EXPECT_EQ(TimeUtils::GetHMSTimeStr(5 * 3600 + 3 * 60 + 9.9), "05:03:09");
}

}  // namespace
}  // namespace game
