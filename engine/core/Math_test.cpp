/*
 * Checks the angle, vector, number and smoothing functions of Math.h and the generator of Random.h
 * against results worked out by hand. Results that pass through trigonometry or roots are compared
 * with a tolerance, and rotations by their dot product. The random numbers start from a fixed
 * seed, so the statistical checks give the same outcome on each run.
 */
#include "engine/core/Math.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/core/Random.h"

namespace engine {
namespace {

TEST(Math, EulerAnglesComeBack) {
  // At a pitch of 90 or 270, yaw and roll turn about the same line, so many triples mean one
  // rotation. That is why the rotations are compared, not the angles.
  for (const Vec3 angles : {Vec3(10, 20, 30), Vec3(350, 200, 5), Vec3(90, 45, 0), Vec3(270, 300, 0), Vec3(0)}) {
    const Quat rotation = FromEuler(angles);
    const Quat back = FromEuler(ToEuler(rotation));
    // q and -q are the same rotation, so a dot product near -1 is as good as one near 1.
    EXPECT_GT(std::abs(glm::dot(rotation, back)), 0.99999f) << angles.x << " " << angles.y << " " << angles.z;
  }
  EXPECT_LT(glm::distance(FromEuler({0, 90, 0}) * Vec3(0, 0, 1), {1, 0, 0}), 1e-6f);
  EXPECT_LT(glm::distance(LookRotation({0, 1, 0}) * Vec3(0, 0, 1), {0, 1, 0}), 1e-6f);
}

TEST(Math, AnglesGoTheShortWay) {
  EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_FLOAT_EQ(MoveTowardsAngle(350, 10, 5), 355);
  EXPECT_FLOAT_EQ(SignedAngle({1, 0, 0}, {0, 0, 1}, {0, 1, 0}), -90);
  // Without their y parts the vectors are (1, 0, 0) and (1, 0, 1), which are 45 degrees apart.
  EXPECT_FLOAT_EQ(SignedAngle({1, 2, 0}, {1, -3, 1}, {0, 1, 0}), -45) << "around the axis, however steep";
}

TEST(Math, VectorsKeepWhatTheyShould) {
  EXPECT_EQ(ClampLength({0.5f, 0, 0}, 1), Vec3(0.5f, 0, 0));
  EXPECT_EQ(ClampLength({5, 0, 0}, 1), Vec3(1, 0, 0));
  EXPECT_EQ(ProjectOnPlane({1, 1, 0}, {0, 5, 0}), Vec3(1, 0, 0));
  // Direction and length are blended separately: halfway between lengths 1 and 3 is 2, and 2 /
  // sqrt(2) = sqrt(2) for x and z.
  EXPECT_LT(glm::distance(Slerp({1, 0, 0}, {0, 0, 3}, 0.5f), Vec3(1, 0, 1) * std::sqrt(2.0f)), 1e-5f);
  const Quat turned = FromEuler({0, 90, 0});
  // Blending towards -turned must not pass through zero halfway, since both stand for one
  // rotation.
  for (const Quat same : {turned, -turned}) {
    EXPECT_GT(std::abs(glm::dot(Nlerp(turned, same, 0.5f), turned)), 0.9999f);
    EXPECT_GT(std::abs(glm::dot(Slerp(turned, same, 0.5f), turned)), 0.9999f);
  }
  EXPECT_FLOAT_EQ(PingPong(1.25f, 1), 0.75f);
}

TEST(Math, NothingGoesFurtherThanItShould) {
  EXPECT_FLOAT_EQ(Lerp(2, 4, 0.25f), 2.5f);
  EXPECT_FLOAT_EQ(Lerp(2, 4, 9), 4);
  // The way from 350 to 20 is 30, and half of it gives 365: the result isn't wrapped to 0..360.
  EXPECT_FLOAT_EQ(LerpAngle(350, 20, 0.5f), 365);
  EXPECT_FLOAT_EQ(InverseLerp(2, 4, 2.5f), 0.25f);
  EXPECT_FLOAT_EQ(InverseLerp(2, 4, 9), 1);
  EXPECT_FLOAT_EQ(MoveTowards(4, 2, 0.5f), 3.5f);
  EXPECT_FLOAT_EQ(MoveTowards(4, 2, 9), 2);
  EXPECT_EQ(MoveTowards(Vec3(4, 0, 0), Vec3(2, 0, 0), 0.5f), Vec3(3.5f, 0, 0));
  EXPECT_EQ(MoveTowards(Vec3(4, 0, 0), Vec3(2, 0, 0), 9), Vec3(2, 0, 0));
}

TEST(Math, NumbersSaturate) {
  EXPECT_EQ(ToInt(1e20), std::numeric_limits<int>::max());
  EXPECT_EQ(ToInt(NAN), 0);
  EXPECT_EQ(RoundHalfEven(2.5), 2);
  EXPECT_EQ(RoundHalfEven(3.5), 4);
}

TEST(Math, SmoothDampArrivesWithoutSwingingOver) {
  float now = 0, velocity = 0, highest = 0;
  for (int i = 0; i < 120; ++i) highest = std::max(highest, now = SmoothDamp(now, 1, velocity, 0.2f, 1 / 60.0f));
  EXPECT_NEAR(now, 1, 1e-3f);
  // Starts at the target with a high speed, the case in which swinging over is likeliest.
  velocity = 20;
  for (int i = 0; i < 60; ++i) highest = std::max(highest, now = SmoothDamp(now, 1, velocity, 0.2f, 1 / 60.0f));
  EXPECT_LE(highest, 1) << "nor when it comes in haste";
}

TEST(Random, RepeatsFromItsSeed) {
  Random first(7), second(7);
  for (int i = 0; i < 1000; ++i) {
    const int below = first.Below(10);
    EXPECT_TRUE(below >= 0 && below < 10);
    EXPECT_EQ(below, second.Below(10));
  }
  int nearMiddle = 0;
  for (int i = 0; i < 1000; ++i) nearMiddle += glm::length(first.InDisc()) < 0.5f;
  // Half the radius encloses a quarter of the area, hence about 250 of 1000 points.
  EXPECT_NEAR(nearMiddle, 250, 50) << "a quarter of the disc";
  Vec3 sum{0};
  for (int i = 0; i < 1000; ++i) {
    const Vec3 direction = first.Direction();
    EXPECT_NEAR(glm::length(direction), 1, 1e-4f);
    sum += direction;
  }
  EXPECT_LT(glm::length(sum), 100) << "to all sides";
}

}  // namespace
}  // namespace engine
