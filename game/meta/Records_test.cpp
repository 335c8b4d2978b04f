// The small rules of the profile and its records, without a server.
#include <gtest/gtest.h>

#include "engine/assets/Members.h"
#include "engine/testing/TestScene.h"
#include "game/meta/BotModels.h"
#include "game/meta/EquippedObjects.h"
#include "game/meta/PlayerAppearance.h"
#include "game/meta/ProfileRecords.h"
#include "game/meta/rewards/MatchReward.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/weapons/WeaponStats.h"

namespace game {
namespace {

TEST(PlayerResources, PaysWithWhatThereIs) {
  using Bill = PlayerResources::Bill;
  EXPECT_EQ((PlayerResources{.Soft = 60, .Hard = 50}.CheckNeedResources(100, 5)), (Bill{true, 60, 45}));
  EXPECT_EQ((PlayerResources{.Soft = 60, .Hard = 40}.CheckNeedResources(100, 5)), (Bill{false, 60, 40}));
  EXPECT_EQ((PlayerResources{.Soft = 100, .Hard = 4}.CheckNeedResources(100, 5)), (Bill{false, 100, 4}));
  EXPECT_EQ((PlayerResources{.Soft = 100, .Hard = 9}.CheckNeedResources(100, 5)), (Bill{true, 100, 5}));
  EXPECT_EQ((PlayerResources{.Exp = 50}.CheckExp(100, 30)), (PlayerResources::ExpBill{false, 30, 50}));
  EXPECT_EQ((PlayerResources{.Exp = 50}.CheckExp(100, 120)), (PlayerResources::ExpBill{true, 100, 0}));
}

std::vector<double> All(const BaseStats& stats) {
  return std::apply([](const auto&... value) { return std::vector<double>{double(value)...}; },
                    reflection::Members(stats.values));
}

TEST(BaseStats, AreWhatTheServerSays) {
  RemoteWeaponConfig gun;
  ASSERT_TRUE(ReadJson(R"({"damage": 1, "num_bullets_per_shot": 2, "hit_speed": 3, "effective_distance": 4,
                           "spread_max_value": 5, "default_speed_modifier": 6, "shoot_speed_modifier": 7,
                           "aim_speed_modifier": 8, "clip": 9})",
                       gun));
  EXPECT_EQ(All({gun.BaseValues()}), (std::vector<double>{1, 2, 3, 4, 5, 6, 7, 8, 9}));
}

TEST(BaseStats, GrowInAllThatAnUpgradeAdds) {
  const BaseStats none, some{{1, 1, 1, 1, 1, 1, 1, 1, 1}};
  EXPECT_EQ(All(none + some), All(some));
  EXPECT_EQ(All(some - some), All(none));
}

TEST(BaseStats, AreWholeNumbers) {
  const BaseStats shotgun{{.Damage = 25,
                           .BulletsPerShot = 4,
                           .HitSpeed = 0.3f,
                           .EffectiveDistacne = 2.5f,
                           .SpreadMaxValue = 2,
                           .DefaultSpreadModifer = 1,
                           .ShootSpreadModifer = 0.8f,
                           .AimSpreadModifer = 0.6f}};
  EXPECT_EQ(shotgun.DPS(), 333);
  EXPECT_EQ(shotgun.EffectiveDistance(), 2);
  EXPECT_EQ(shotgun.Accuracy(), 87);
  EXPECT_EQ(shotgun.Mobility(), 80);
  EXPECT_EQ((shotgun - shotgun).DPS(), 0);
  EXPECT_EQ((BaseStats{{.Damage = 2'000'000'000, .BulletsPerShot = 9, .HitSpeed = 1e-9f}}.DPS()), 2147483647);
}

TEST(EquippedObjects, StandEachInItsSlot) {
  using enum WeaponSlotType;
  SelectedWeaponsAndAbilities arms;
  arms.MainWeapons.resize(2);
  const std::vector<const IEquippedObject*> each = {&arms.MainWeapons[0], &arms.MainWeapons[1], &arms.MeleeWeapon,
                                                    &arms.ActiveAbility};
  EXPECT_EQ((std::vector{arms.At(MainPrimary), arms.At(MainSecondary), arms.At(Melee), arms.At(Ability)}), each);
}

TEST(CS_ItemTemplate, ReadsItsValue) {
  TestScene scene;
  const auto coin = [](const char* value) { return CS_ItemTemplate{.value = value}.TryParseCoin(); };
  const CS_Coin all = *coin("we:5,e:10,s:7,h:8,x:3");
  EXPECT_EQ(std::tuple(all.we, all.e, all.s, all.h), std::tuple(5, 10, 7, 8));
  for (const char* value : {"", " ", "s", "s:", "s:1x", "s:99999999999", "s:5,"}) EXPECT_FALSE(coin(value)) << value;
  EXPECT_EQ((CS_ItemTemplate{.value = "7:3"}.TryParse()->value), 3);
  for (const char* value : {"7", "7:3:1", "a:3"}) EXPECT_FALSE((CS_ItemTemplate{.value = value}.TryParse())) << value;
}

TEST(MatchReward, ShowsEachSkinAsWhatItIs) {
  TestScene scene;
  MatchReward reward;
  EXPECT_TRUE(
      ReadPush(R"({"skin":{"sk_avatar":[1],"sk_body":[2],"sk_head":[3],"sk_items":[4],"sk_wpns":[5,6]}})", reward));
  std::string shown;
  for (const MatchReward::SkinReward& skin : reward.Skins())
    shown += std::string(EnumName(skin.Type)) + " " + std::to_string(skin.Id) + ", ";
  EXPECT_EQ(shown, "Avatar 1, Body 2, Head 3, Helmet 4, Weapon 5, Weapon 6, ");
}

TEST(MatchReward, TellsEachAmountAsWhatItIs) {
  const TestScene scene;
  MatchReward reward;
  EXPECT_TRUE(ReadPush(R"({"t": 1, "r": {"e": 1, "s": 2}, "p": {"e": 3, "s": 4}, "bonus_topscoreplayer": 5,
                           "bonus_win_team_score": 6, "total_score": 7})",
                       reward));
  EXPECT_TRUE(reward.IsPremium());
  const MatchReward::Reward &usual = reward.StandardReward, &premium = reward.PremiumReward;
  EXPECT_EQ((std::vector{usual.HardExp, usual.Soft, premium.HardExp, premium.Soft, reward.FirstPlaceBonus,
                         reward.TeamWinBonus, reward.TotalPoints}),
            (std::vector{1, 2, 3, 4, 5, 6, 7}));
}

TEST(StoreItemsList, OffersEndOnTheGamesClock) {
  TestScene scene;
  scene.Run(2);
  const auto offer = [](double time) { return R"({"time":)" + std::to_string(static_cast<std::int64_t>(time)); };
  StoreItemsList store;
  EXPECT_TRUE(ReadPush(R"({"items":[)" + offer(Clock::Utc() + 3600) + "}," + offer(5) + "}," + offer(0) +
                           R"(,"style":"{\"e\":[{\"p\":2,\"t\":1,\"v\":\"New\"}]}"}]})",
                       store));
  EXPECT_NEAR(store.Items[0].ExpirationTime, 3602, 1);
  EXPECT_EQ(store.Items[1].ExpirationTime, 0);
  EXPECT_EQ(store.Items[2].ExpirationTime, -1);
  EXPECT_EQ(store.Items[2].VisualElements.at(0).Value, "New");
}

TEST(Payload, PiecesComeBackAndDamagedOnesSpoilTheReader) {
  TestScene scene;
  MainWeaponModel weapon;
  weapon.ServerContainer.ApplyConfig({.id = 3, .sid = "S2_Machinegun", .hit_speed = 0.1f});
  weapon.SkinId = "Ember";
  weapon.Abilities = {1, 2, 300};
  const PlayerAppearance looks{.HeadId = "HeadF1", .BodyId = "BodyF1", .Type = BodyType::HumanFemale};
  const CS_BotDynamicInfo info{.level = 4, .health = 900, .battleEffectiveVisual = 1.5, .avatar = 7};
  ByteWriter writer;
  weapon.Serialize(writer), looks.Write(writer);
  const std::size_t before = writer.Written().size();
  info.Serialize(writer);
  EXPECT_EQ(writer.Written().size() - before, 36u);
  BotConfigModel().Serialize(writer);
  EXPECT_EQ(writer.Written().size() - before, 36u + 68u);

  ByteReader reader(writer.Written());
  const auto read = MainWeaponModel::Deserialize(reader);
  EXPECT_EQ(read.ServerContainer.HitSpeed(), 0.1f);
  EXPECT_EQ(read.SkinId, "Ember");
  EXPECT_EQ(read.Abilities, (std::array{1, 2, 44}));
  EXPECT_EQ(PlayerAppearance::Restore(reader), looks);
  EXPECT_EQ(CS_BotDynamicInfo::Deserialize(reader).avatar, 7);
  EXPECT_TRUE(reader.Ok());

  ByteWriter damaged;
  damaged.Put(std::string("{\"id\":")), damaged.Put(0), damaged.Put(0);
  ByteReader damagedReader(damaged.Written());
  MainWeaponModel::Deserialize(damagedReader);
  EXPECT_FALSE(damagedReader.Ok());
}

}  // namespace
}  // namespace game
