#include "game/player/life/PlayerHealth.h"

#include <gtest/gtest.h>

#include "game/player/life/HealthModifications.h"
#include "game/player/life/Regeneration.h"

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
  health.dmgPercentImmortal = 0.5f;
  EXPECT_EQ(health.Through(33), 16);
}

TEST(PlayerHealth, KnowsWhatNewsComeTooLateToCount) {
  HealthModifications all;
  EXPECT_EQ(all.Validate(50, 10, /*isDead=*/false, 5), 0);
  EXPECT_EQ(all.Validate(70, 12, false, 5), 0);
  EXPECT_EQ(all.Validate(-30, 9, false, 5), -120) << "both heals came after that hit";
  EXPECT_EQ(all.Validate(-30, 3, false, 5), std::nullopt);
}

TEST(PlayerHealth, ComesBackAsThePresetSaysAndClothesDo) {
  PlayerContainer preset;
  preset.hpRegen = {.active = true, .penaltyTime = 2, .regenTime = 10};
  ArmorAbility plated, healing;
  plated.type = ArmorAbilityType::ArmorRegeneration;
  healing.type = ArmorAbilityType::HealthRegeneration;
  for (ArmorAbility* ability : {&plated, &healing}) ability->floatParameter1 = ability->floatParameter2 = 1;
  plated.floatParameter3 = 5;
  healing.floatParameter3 = 10;
  struct Case {
    std::vector<Ref<ArmorAbility>> worn;
    int hp, armor;
  };
  const Case cases[] = {{{}, 200, 0}, {{plated}, 200, 200}, {{healing}, 300, 0}};
  for (const auto& [worn, hp, armor] : cases) {
    PlayerHealth health{.hp = 100, .armor = 0};
    Regeneration regeneration;
    for (int frame = 0; frame < 180; ++frame) {
      const auto gain = regeneration.Advance(health, {preset, worn}, 1 / 60.0f);
      health.Heal(gain.hp, gain.armor);
    }
    EXPECT_NEAR(health.hp, hp, 20) << "after three seconds";
    EXPECT_NEAR(health.armor, armor, 20);
  }
}

}  // namespace
}  // namespace game
