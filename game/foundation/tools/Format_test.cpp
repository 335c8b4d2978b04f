#include "game/foundation/tools/Format.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(Format, FillsPlaceholders) {
  EXPECT_EQ(Format("{0} hit {1} for {2}", "Ann", std::string("{0}"), 12.5f), "Ann hit {0} for 12.5");
  EXPECT_EQ(Format("{1} {x} {0:Q} {0", 1), "{1} {x} {0:Q} {0");
  const std::tuple<const char*, double, const char*> styles[] = {
      {"{0:F1}", 2.25, "2.2"},      {"{0:F2}", 2, "2.00"},     {"{0:0.##}", 2.5, "2.5"},
      {"{0:0.##}", 100, "100"},     {"{0:P0}", 1.5, "150%"},   {"{0:D2}", 7, "07"},
      {"{0:D2}", -7, "-07"},        {"{0:X2}", 10, "0A"},      {"{0:N0}", 1234567, "1,234,567"},
      {"{0:N1}", -999.5, "-999.5"}, {"{0}", 100000, "100000"}, {"{0}", 0.0001, "0.0001"},
  };
  for (const auto& [text, value, result] : styles) EXPECT_EQ(Format(text, value), result);
}

}  // namespace
}  // namespace game
