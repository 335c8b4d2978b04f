/*
 * Steps the spring and samples the easing curves, and compares the results with values worked out
 * by hand.
 */
#include "engine/animation/Motion.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(TurnSpring, SwingsBackToRest) {
  TurnSpring spring;
  spring.Push({0, 0, 1.5f});
  float peak = 0;
  for (int step = 0; step < 60; ++step) peak = std::max(peak, spring.Advance().z);
  // The first step gives 1.5 * 0.6 = 0.9, the second adds (0.9 - 0.9 * 0.8) * 0.6 = 0.108, and the
  // third already turns back.
  EXPECT_NEAR(peak, 1, 0.05f);
  EXPECT_NEAR(spring.Advance().z, 0, 0.001f);
}

TEST(TurnSpring, SoftPushAddsUpToTheWholeAngle) {
  TurnSpring spring;
  // Nothing pulls back and no speed is lost, so only the pushes count.
  spring.stiffness = Vec3(0);
  spring.damping = Vec3(1);
  spring.PushSoftly({0, 0, 10}, 10);
  Vec3 angle{0};
  for (int step = 0; step < 10; ++step) angle = spring.Advance();
  EXPECT_NEAR(angle.z, 55, 1e-3f);                       // 1 + 2 + … + 10: each step turns one degree more
  EXPECT_NEAR(spring.Advance().z - angle.z, 10, 1e-3f);  // from then on each step turns by 10
}

TEST(Ease, StartsAtZeroAndEndsAtOne) {
  for (int ease = 0; ease <= static_cast<int>(Ease::OutBounce); ++ease) {
    // Times outside 0 to 1 also show that Eased clamps them.
    EXPECT_NEAR(Eased(static_cast<Ease>(ease), -1), 0, 1e-5f) << ease;
    EXPECT_NEAR(Eased(static_cast<Ease>(ease), 2), 1, 1e-5f) << ease;
  }
  EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1);
  const std::pair<Ease, float> halfWay[] = {
      {Ease::Linear, 0.5f}, {Ease::In, 0.25f}, {Ease::Out, 0.75f}, {Ease::InOut, 0.5f}};
  for (const auto& [ease, share] : halfWay) EXPECT_FLOAT_EQ(Eased(ease, 0.5f), share) << static_cast<int>(ease);
}

}  // namespace
}  // namespace engine
