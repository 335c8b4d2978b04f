/*
 * Checks the angle helpers with values on both sides of their branches.
 */
#include "game/foundation/ScreenUtils.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ScreenUtils, Angles) {
  EXPECT_EQ(CommonUtils::RestrictAngle(350, -89, 89), -10);
  // Needs no turn, just the upper limit.
  EXPECT_EQ(CommonUtils::RestrictAngle(100, -89, 89), 89);
  const Vec3 ahead(0, 0, 1), right(1, 0, 0);
  // The tolerance absorbs rounding in the angle computation.
  EXPECT_NEAR(AngleUtils::angle360(ahead, ahead, right), 0, 0.1f);
  EXPECT_NEAR(AngleUtils::angle360(ahead, right, right), 90, 0.1f);
  EXPECT_NEAR(AngleUtils::angle360(ahead, -right, right), 270, 0.1f);
}

}  // namespace
}  // namespace game
