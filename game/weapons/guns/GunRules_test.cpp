// Rules of guns that need no scene: damage, rounds, and when a gun fires by itself.
#include <gtest/gtest.h>

#include <string>

#include "engine/testing/TestScene.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/weapons/guns/AutoShoot.h"
#include "game/weapons/guns/Ballistics.h"
#include "game/weapons/guns/Magazine.h"

namespace game {
namespace {

ServerWeaponContainer Weapon(const RemoteWeaponConfig& config) {
  ServerWeaponContainer weapon;
  weapon.ApplyConfig(config);
  return weapon;
}

TEST(Ballistics, DamageFallsWithDistance) {
  RemoteWeaponConfig config;
  config.damage = 100;
  config.effective_distance = 20;
  config.max_distance = 50;
  config.min_perc_damage_max_distance = 0.4f;
  config.headshot_bonus = 0.5f;
  const ServerWeaponContainer rifle = Weapon(config);
  constexpr std::pair<float, int> cases[] = {{10, 100}, {20, 100}, {35, 70}, {50, 40}, {80, 40}};
  for (const auto& [distance, damage] : cases) EXPECT_EQ(DamageAt(distance, rifle), damage) << distance;
  constexpr std::pair<int, int> heads[] = {{70, 105}, {43, 64}, {45, 68}};
  for (const auto& [body, head] : heads) EXPECT_EQ(HeadDamage(body, rifle), head) << body;
  config.damage = 10;
  config.min_perc_damage_max_distance = 0.25f;
  EXPECT_EQ(DamageAt(80, Weapon(config)), 2);
}

TEST(Ballistics, SpreadIsAConeWhereverOneLooks) {
  const TestScene scene;
  for (const Vec3 look : {Vec3(0, 0, 1), Vec3(1, 0, 0), Normalized({-1, 0.8f, 0.3f})}) {
    float widest = 0;
    Vec3 sum{0};
    for (int i = 0; i < 200; ++i) {
      const Vec3 shot = Scattered({{}, look}, 3).direction;
      widest = std::max(widest, Angle(look, shot));
      sum += shot;
    }
    EXPECT_NEAR(widest, 2.9f, 0.15f);
    EXPECT_LT(Angle(look, sum), 0.5f) << "to all sides alike";
  }
}

TEST(Magazine, TakesWhatIsThere) {
  struct Case {
    Magazine before;
    int clip, reserve;
  };
  constexpr Case cases[] = {{{10, 2, 5}, 7, 0}, {{10, 2, 20}, 10, 12}, {{10, 0, Magazine::Endless}, 10, -1}};
  for (Case c : cases) {
    EXPECT_TRUE(c.before.CanLoad());
    c.before.Load();
    EXPECT_EQ(c.before.clip, c.clip);
    EXPECT_EQ(c.before.reserve, c.reserve);
    EXPECT_FALSE(c.before.CanLoad());
  }
}

// A character for each tenth of a second: '.' nothing, 'S' a shot, '<' marks close in on the crosshair, '>' they open.
struct Watch {
  std::string Run(const std::string& sights) {
    std::string story;
    for (const char sight : sights) {  // the crosshair is on: 'e' an enemy, 'z' the zone beside one, '-' nothing
      now += 0.1;
      const AutoShoot::Outcome outcome =
          shoot.Update({.isOnEnemy = sight == 'e', .isInRange = true, .isInZone = sight != '-', .isAllowed = isAllowed},
                       {.now = now,
                        .lastShot = last,
                        .secondsBetweenShots = 0.25f,
                        .isReady = now > last + 0.25,
                        .isThroughScope = hasScope,
                        .isPacedByScope = hasScope},
                       preset);
      if (outcome.fires) last = now;
      story += outcome.fires ? 'S' : outcome.showCooldown ? '<' : outcome.hideCooldown ? '>' : '.';
    }
    return story;
  }

  const TestScene scene;
  WeaponContainer preset;
  AutoShoot shoot;
  bool isAllowed = true, hasScope = false;
  double now = 0, last = -1;
};

TEST(AutoShoot, AimsThenFiresAndFollowsForAWhile) {
  Watch watch;
  watch.preset.autoShootStartDelay = 0.15f;
  watch.preset.zoneLifetime = 0.95f;
  EXPECT_EQ(watch.Run("eeeeeeeeee"), "....S..S..");
  EXPECT_EQ(watch.Run("zzzzzzzzzz"), "S..S..S...") << "as long as it has just been there";
  watch.isAllowed = false;
  EXPECT_EQ(watch.Run("eeeeeeeeee"), "..........");
}

TEST(AutoShoot, AScopeTellsHowLongItWaits) {
  Watch watch;
  watch.preset.autoShootStartDelay = 0.15f;
  watch.hasScope = true;
  EXPECT_EQ(watch.Run("eeeeeeeeee--"), "..<...S.<S>.");
}

TEST(AutoShoot, OneWhoIsAboutToFireStillDoes) {
  Watch watch;
  watch.preset.autoShootStartDelay = 0.15f;
  watch.preset.autoShootDelay = 0.3f;
  EXPECT_EQ(watch.Run("eeeee-------"), "......S.....");
  EXPECT_FALSE(watch.shoot.IsEngaged());
}

}  // namespace
}  // namespace game
