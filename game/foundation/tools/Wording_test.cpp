#include "game/foundation/tools/Wording.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

TEST(Wording, WritesNumbersForPeople) {
  TestScene scene;
  const std::pair<std::string, const char*> cases[] = {
      {ClipThousands(9999), "9\u00A0999"},
      {ClipThousands(10000), "10K"},
      {ClipThousands(1234567), "1\u00A0234K"},
      {SmartRound(7.05), "7"},
      {SmartRound(7.25), "7,2"},
      {SmartRound(-0.5), "-0,5"},
      {SmartRound(119.7), "120"},
      {ToRoman(0), ""},
      {ToRoman(1994), "MCMXCIV"},
      {ToRoman(3999), "MMMCMXCIX"},
      {Percent(1, 8), "12,5%"},
      {std::to_string(PercentTo(150, 200)), "-25"},
      {floatToPercentString(0.405f), "40%"},
      {std::to_string(simplifyCurrency(1234)), "1300"},
      {std::to_string(simplifyCurrency(-1234)), "-1300"},
      {std::to_string(simplifyCurrency(30, 25)), "50"},
      {std::to_string(getNumberMagnitude(-100)), "4"},
      {firstToUpper("ready"), "Ready"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
  EXPECT_THROW(ToRoman(4000), std::out_of_range);
}

TEST(Wording, KnowsAddresses) {
  for (const char* valid : {"ann@example.org", "Ann.O'Neil+games@mail.example-1.net", "\"two words\"@example.org"})
    EXPECT_TRUE(EmailIsValid(valid)) << valid;
  for (const char* wrong :
       {"", "ann", "ann@example", ".ann@example.org", "a..n@example.org", "ann@example.o1", "@a.org"})
    EXPECT_FALSE(EmailIsValid(wrong)) << wrong;
}

TEST(Wording, FindsWordsTimesAndColours) {
  TestScene scene;
  constexpr std::int64_t Hour = 3600'000;
  constexpr double Day = 86400;
  const std::pair<std::string, const char*> cases[] = {
      {std::string(SpeedToString(0)), "very_slow"},
      {std::string(SpeedToString(200)), "slow"},
      {std::string(SpeedToString(201)), "moderate"},
      {std::string(AttackRangeToString(2000)), "very_long"},
      {MsToFormatedStringShort(24 * Hour), "time_pass_format_days"},
      {MsToFormatedStringShort(Hour - 1), "time_pass_format_minutes"},
      {MsToFormatedStringShort(999), "time_pass_format_now"},
      {ColorToHex(HexToColor(0xFF8000)), "#FF8000"},
      {HtmlToRaw("<b>one</b> < <i>two"), "one two"},
      {ToColored(ToBold("go"), {1, 0, 0, 1}), "<color=#FF0000><b>go</b></color>"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
  EXPECT_EQ(GetStartOfWeekDateTime(4 * Day), 4 * Day) << "the first Monday of 1970";
  EXPECT_EQ(GetStartOfWeekDateTime(11 * Day - 1), 4 * Day);
}

}  // namespace
}  // namespace game
