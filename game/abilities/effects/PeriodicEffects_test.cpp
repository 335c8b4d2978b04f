#include "game/abilities/IPeriodicEffects.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct PeriodicEffects : testing::Test {
  void Burn() {
    battle.me->Object().Find<IPeriodicEffects>()->AddEffectWithAuthority(
        WeaponAbilityEffect::Burning, {.damage = 90, .isCritical = true, .sender = battle.opponent->View()->Owner()});
  }

  TestBattle battle{R"("PlayerWeaponAbilityHandler": { "effectsData": "Data/PlayerEffectDataContainer" })"};
  const std::vector<DamageMessage>& hits = battle.me->hits;
};

TEST_F(PeriodicEffects, HurtInTheNameOfWhoeverHit) {
  Burn();
  battle.scene.Run(4);
  ASSERT_EQ(hits.size(), 6);  // one hit each half second, for three seconds
  EXPECT_EQ(hits[0].damage, 25);
  EXPECT_EQ(hits[0].type, DamageType::EffectAll);
  EXPECT_EQ(hits[0].sender, battle.opponent->View()->Owner());
  EXPECT_FALSE(hits[0].isCritical);
}

TEST_F(PeriodicEffects, HurtLessThroughAFireproofMask) {
  auto& clothes = battle.me->Object().Add<RuntimePlayerSkinController>();
  clothes.OnPlayerInitialized();
  clothes.SendCurrentConfiguration({"HelmetM3", "HeadM1", "BodyM1", BodyType::HumanMale});
  Burn();
  battle.scene.Run(4);
  ASSERT_FALSE(hits.empty());
  EXPECT_LT(hits.size(), 6);
  EXPECT_NEAR(hits[0].damage, 25 * 0.7f, 1);
}

TEST_F(PeriodicEffects, BeginAnewWithAnotherHit) {
  for (int hit = 0; hit < 20; ++hit) {  // twenty hits within two seconds
    Burn();
    battle.scene.Run(0.1);
  }
  battle.scene.Run(4);
  EXPECT_EQ(hits.size(), 10) << "however many there were";
}

TEST_F(PeriodicEffects, EndWithTheirVictimAndWithTheirDealer) {
  Burn();
  battle.scene.Run(1.1);
  battle.me->isDead = true;
  battle.scene.Frames();
  battle.me->isDead = false;
  battle.scene.Run(2);
  EXPECT_EQ(hits.size(), 3);
  Burn();
  battle.scene.Frames(2);
  EXPECT_EQ(hits.size(), 4);
  battle.room.other.Leave();
  battle.scene.Run(2);
  EXPECT_LE(hits.size(), 5);
}

}  // namespace
}  // namespace game
