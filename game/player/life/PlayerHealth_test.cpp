#include "game/player/life/PlayerHealth.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(PlayerHealth, ArmorTakesTheFirstHit) {
  using enum DamageType;
  struct Case {
    int armor, damage;
    DamageType type;
    int armorLeft, hpLeft;
  };
  constexpr Case cases[] = {{500, 300, DefaultWeapon, 200, 1000},   {500, 700, DefaultWeapon, 0, 800},
                            {500, 700, EffectArmorOnly, 0, 800},    {0, 700, EffectArmorOnly, 0, 1000},
                            {500, 300, EffectHealthOnly, 500, 700}, {0, 5000, EffectAll, 0, 0},
                            {0, -300, DefaultWeapon, 0, 1000}};
  for (const Case& c : cases) {
    PlayerHealth health{.armor = c.armor};
    health.Take(c.damage, c.type);
    EXPECT_EQ(health.armor, c.armorLeft) << c.damage;
    EXPECT_EQ(health.hp, c.hpLeft) << c.damage;
    EXPECT_EQ(health.desired, c.hpLeft) << c.damage;
  }
}

TEST(PlayerHealth, HealsToTheBrim) {
  PlayerHealth health{.hp = 900, .armor = 0};
  health.Heal(200, 50);
  EXPECT_EQ(health.hp, 1000);
  EXPECT_EQ(health.armor, 50);
  health.immortal = 0.5f;
  EXPECT_EQ(health.Through(33), 16);
}

}  // namespace
}  // namespace game
