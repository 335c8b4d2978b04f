#include "game/weapons/perks/WeaponAbility.h"

#include "game/battle/BattleEvents.h"
#include "game/data/weapons/WeaponAbilityCollection.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/weapons/IWeaponFactory.h"
#include "game/weapons/guns/TestGun.h"

namespace game {
namespace {

struct Perks : GunTest {
  // Takes a gun with one perk.
  Shooter& HoldWith(const std::string& kind, const std::string& json) {
    collection.abilitiesJsonCollection = {{"Weapons.AbilitySystem." + kind + ", Game", json}};
    preset =
        dynamic_cast<WeaponContainer*>(TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset("S1_Rifle").Get());
    preset->abilitiesContainer = collection;
    upgrade = 100 - WeaponConfigs().Find("S1_Rifle")->Damage();  // makes the damage 100, to show what the perk adds
    return Hold("S1_Rifle");
  }
  int Hit(Shooter& me) {
    battle.opponent->hits.clear();
    battle.scene.RunUntil([&] { return !me.gun->WasShoot(); });
    me.gun->IsClickFire(LookAtBody());
    return battle.opponent->hits.at(0).damage;
  }
  void Kill(DamageType type, bool isMine = true) {
    Broadcaster::Raise(KillLocalEnemy{isMine, PlayerKilledData{.DamageType = type}});
  }

  WeaponAbilityCollection collection;
  Ref<WeaponContainer> preset;
};

TEST_F(Perks, AddToTheDamage) {
  Shooter& me = HoldWith("DamagePersistentBoost", R"({"armorDamageModifer": 50, "healthDamageModifer": 10})");
  EXPECT_EQ(Hit(me), 100 + 50);
  battle.opponent->health.armor = 0;
  EXPECT_EQ(Hit(me), 100 + 10);
}

TEST_F(Perks, StrengthenWhoIsNearlyDead) {
  Shooter& me = HoldWith("DamageByHealthBoost", R"({"healthPersent": 30, "damageModifer": 20})");
  for (const int share : {1, 5}) {
    battle.me->health.hp = battle.me->health.maxHp / share;
    EXPECT_EQ(Hit(me), share == 1 ? 100 : 120);
  }
}

TEST_F(Perks, StrengthenHitsThatFollowEachOther) {
  Shooter& me = HoldWith("DamageByHitBoost", R"({"hitCount": 2, "hitTimeThreshold": 0.5, "damageModifer": 50})");
  for (const int damage : {100, 100, 100, 150}) EXPECT_EQ(Hit(me), damage);
}

TEST_F(Perks, WeakenAGunUpClose) {
  Shooter& me = HoldWith("ReduceDamageOnShortRange", R"({"minPenaltyDistance": 5, "maxPenaltyDistance": 9})");
  EXPECT_EQ(Hit(me), 100);
  battle.opponent->Object().SetPosition({0, 0.9f, 4});
  battle.scene.Frames(2);
  EXPECT_EQ(Hit(me), 50);
}

TEST_F(Perks, HurryAKillersReload) {
  Shooter& me = HoldWith("ReloadSpeedUpAfterKill", R"({"effectTime": 5, "reloadSpeedModifer": 50})");
  const float usual = me.gun->CurrentRechargeRate();
  Kill(DamageType::DefaultWeapon);
  me.gun->TryChangeAmmo(-10);
  me.gun->Reload();
  battle.scene.Run(0.5);
  EXPECT_FLOAT_EQ(me.gun->CurrentRechargeRate(), usual / 2);
}

TEST_F(Perks, HealTheirOwner) {
  Shooter& me = HoldWith("Vampiric", R"({"damageToHealthPersent": 10})");
  battle.me->health.hp = 500;
  EXPECT_EQ(Hit(me), 100);
  EXPECT_EQ(battle.me->health.hp, 510);
}

TEST_F(Perks, FeedAKillerOfTheGunItself) {
  Shooter& me = HoldWith("AmmoForKill", R"({"ammoCount": 5})");
  me.gun->TryChangeAmmo(-10);
  Kill(DamageType::EffectAll);
  Kill(DamageType::DefaultWeapon, /*isMine=*/false);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 20);
  Kill(DamageType::DefaultWeapon);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 25);
  me.gun->DeactivateWeapon(/*force=*/true);
  Kill(DamageType::DefaultWeapon);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 25) << "another gun has killed";
}

TEST_F(Perks, SpeedUpASeries) {
  Shooter& me = HoldWith("ShootSpeedByTime", "{}");
  std::vector<float> pauses;
  preset->isShowCooldown = true;
  me.gun->CooldownStarted += [&](float seconds) { pauses.push_back(seconds); };
  for (int i = 0; i < 12; ++i) Hit(me);
  EXPECT_FLOAT_EQ(pauses.front(), 0.11f * 0.95f);
  EXPECT_FLOAT_EQ(pauses.back(), 0.11f * 0.5f);
  battle.scene.Run(1.2);
  Hit(me);
  EXPECT_FLOAT_EQ(pauses.back(), 0.11f * 0.95f);
}

TEST_F(Perks, UnknownAndUnwantedOnesAreLeftOut) {
  Shooter& me = HoldWith("Vampiric", R"({"enabled": false})");
  EXPECT_EQ(CreateAbilities(collection, *battle.me, *me.gun).size(), 0u);
  battle.scene.Log();
  collection.abilitiesJsonCollection.push_back({"Weapons.AbilitySystem.Luck", "{}"});
  EXPECT_EQ(ReadAbilities(collection).size(), 1u);
  EXPECT_EQ(battle.scene.Errors(), "Error: Unable to find type Weapons.AbilitySystem.Luck\n");
}

}  // namespace
}  // namespace game
