/*
 * Checks values of curves and gradients between, at and outside their keys, against results worked
 * out by hand.
 */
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
  // With flat ends this is 3t² - 2t³: 0.1875 - 0.03125.
  EXPECT_FLOAT_EQ(eased.At(0.25f), 0.15625f);
  EXPECT_EQ(eased.At(9), 1);
  const Curve thrown = {{0, 0, 0, 2}, {1, 0, 0, 0}};
  // Both values are 0, so only the leaving slope counts: 0.75² * 0.25 * 2.
  EXPECT_FLOAT_EQ(thrown.At(0.25f), 0.28125f) << "by the slope behind its first key";
}

TEST(Gradient, MixesColorsAndAlphasApart) {
  EXPECT_EQ(Gradient().At(0.5f).g, 1);
  const Gradient gradient{.colors = {{0, {1, 0, 0, 1}}, {1, {0, 0, 1, 1}}}, .alphas = {{0.5f, 1}, {1, 0}}};
  // Three quarters of the way from red to blue, but halfway between the alpha keys at 0.5 and 1.
  const Color color = gradient.At(0.75f);
  EXPECT_FLOAT_EQ(color.r, 0.25f);
  EXPECT_FLOAT_EQ(color.b, 0.75f);
  EXPECT_FLOAT_EQ(color.a, 0.5f);
}

}  // namespace
}  // namespace engine
