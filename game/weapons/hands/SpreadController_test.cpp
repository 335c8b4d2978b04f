#include "game/weapons/hands/SpreadController.h"

#include <gtest/gtest.h>

#include "game/data/weapons/ServerWeaponContainer.h"

namespace game {
namespace {

using enum PlayerPhysicalState;

struct Spread : testing::Test {
  float After(float seconds, const SpreadController::Stance& stance = {}) {
    for (int frame = 0; frame < seconds * 60; ++frame) spread.Update(weapon, stance, 1 / 60.0f);
    return spread.TotalSpread();
  }

  const SpreadSettings weapon{.startingValue = 1,
                              .step = 2,
                              .cooldown = 0.5f,
                              .maxValue = 5,
                              .moveModifier = 1.5f,
                              .fallModifier = 3,
                              .startingValueDownsights = 0.5f,
                              .stepDownsights = 1,
                              .maxValueDownsights = 2};
  SpreadController spread;
};

TEST_F(Spread, ShotsAddUpAndSettle) {
  EXPECT_FLOAT_EQ(After(0.1f), 1);
  spread.OnShoot(weapon, false);
  EXPECT_FLOAT_EQ(After(0.01f), 3);
  EXPECT_NEAR(After(0.25f), 2, 0.1f) << "by and by";
  EXPECT_FLOAT_EQ(After(0.27f), 1);
  for (int i = 0; i < 3; ++i) spread.OnShoot(weapon, false);
  EXPECT_FLOAT_EQ(After(0.01f), 5);
  EXPECT_LT(After(0.75f), 5);
}

TEST_F(Spread, MovingFallingAndAimingCount) {
  EXPECT_FLOAT_EQ(After(0.3f, {.moveInput = 1}), 2);  // the stick is tilted, but the player doesn't move yet
  EXPECT_FLOAT_EQ(After(0.3f, {Move, 1}), 2.5f);
  EXPECT_FLOAT_EQ(After(0.3f, {Fall, 0}), 4);
  EXPECT_FLOAT_EQ(After(0.3f, {Stand, 0}), 1);
  EXPECT_FLOAT_EQ(After(0.3f, {.isAiming = true}), 0.5f);
  EXPECT_FLOAT_EQ(After(0.3f, {Fall, 0, true}), 2);
  for (int frame = 0; frame < 60; ++frame) After(0.01f, {Move, frame % 2 == 0 ? 0.9f : 1});
  EXPECT_GT(spread.TotalSpread(), 2.2f) << "also under a thumb that is never still";
}

}  // namespace
}  // namespace game
