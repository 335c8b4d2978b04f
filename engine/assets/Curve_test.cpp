#include "engine/assets/Curve.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Curve, GoesStraightOrBySlopes) {
  EXPECT_EQ(Curve().At(1), 0);
  const Curve straight = {{0, 0}, {2, 4}, {3, 0}};
  EXPECT_EQ(straight.At(-1), 0);
  EXPECT_FLOAT_EQ(straight.At(0.5f), 1);
  EXPECT_FLOAT_EQ(straight.At(2), 4);
  EXPECT_EQ(straight.At(9), 0);
  EXPECT_EQ(straight.Length(), 3);
  const Curve eased = {{0, 0, 0, 0}, {1, 1, 0, 0}};
  EXPECT_FLOAT_EQ(eased.At(0.25f), 0.15625f);
}

TEST(Gradient, MixesColorsAndAlphasApart) {
  EXPECT_EQ(Gradient().At(0.5f).g, 1);
  const Gradient gradient{.colors = {{0, {1, 0, 0, 1}}, {1, {0, 0, 1, 1}}}, .alphas = {{0.5f, 1}, {1, 0}}};
  const Color color = gradient.At(0.75f);
  EXPECT_FLOAT_EQ(color.r, 0.25f);
  EXPECT_FLOAT_EQ(color.b, 0.75f);
  EXPECT_FLOAT_EQ(color.a, 0.5f);
}

TEST(Track, IsMeasuredAlongItself) {
  const Track straight{{{0, 0, 0}, {1, 0, 0}, {10, 0, 0}}};
  EXPECT_NEAR(straight.Length(), 10, 1e-3);
  for (const float distance : {0.0f, 0.5f, 4.0f, 10.0f}) EXPECT_NEAR(straight.At(distance).x, distance, 0.01);
  EXPECT_EQ(straight.At(-1), Vec3(0));
  EXPECT_EQ(straight.At(99), Vec3(10, 0, 0));
  EXPECT_NEAR(straight.Direction(3).x, 1, 1e-6);

  const Track corner{{{0, 0, 0}, {0, 0, 10}, {10, 0, 10}}};
  EXPECT_GT(corner.Length(), 20);
  const float middle = corner.Length() / 2;
  EXPECT_NEAR(corner.Direction(middle).x, corner.Direction(middle).z, 0.01);
  EXPECT_EQ(Track().At(1), Vec3(0));
}

}  // namespace
}  // namespace engine
