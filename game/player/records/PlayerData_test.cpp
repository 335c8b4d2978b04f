#include "game/player/records/PlayerData.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

PlayerInitializationData Bot() {
  PlayerInitializationData bot;
  bot.PlayerName = "Rust";
  bot.UserId = bot.sUserId = "1001";
  bot.Index = 3;
  bot.Team = "red";
  bot.Weapons.MainWeapons.resize(2);
  bot.Weapons.MainWeapons[1].Abilities = {1, 2, 255};
  bot.Weapons.MeleeWeapon.ResourceName = "S1_Knife";
  bot.Weapons.ActiveAbility.Id = "GrenadeAbility";
  bot.SkinConfiguration = {"HelmetM1", "HeadM1", "BodyM1", BodyType::HumanMale};
  bot.BotData.chance_headshot = 7;
  bot.DynamicInfo.armor = 500;
  bot.BotSettings = {false, true, true, false};
  return bot;
}

TEST(PlayerData, ArrivesAsItWasSent) {
  const TestScene scene;
  const Bytes creation =
      PlayerCreationData{.Seed = 42, .IsPlayer = true, .BaseBodyType = BodyType::HumanFemale}.Serialize();
  EXPECT_EQ(creation.size(), 64u);
  EXPECT_EQ(PlayerCreationData::Deserialize(creation)->BaseBodyType, BodyType::HumanFemale);

  const Bytes bytes = Bot().Serialize(/*isBot=*/true);
  const auto bot = PlayerInitializationData::Deserialize(bytes, /*isBot=*/true);
  ASSERT_TRUE(bot);
  EXPECT_EQ(bot->Serialize(/*isBot=*/true), bytes);
  EXPECT_EQ(bot->Weapons.MainWeapons.at(1).Abilities[2], 255);
  EXPECT_EQ(bot->BotSettings, Bot().BotSettings);

  const auto player = PlayerInitializationData::Deserialize(Bot().Serialize());
  ASSERT_TRUE(player);
  EXPECT_EQ(player->SkinConfiguration, Bot().SkinConfiguration);
  EXPECT_EQ(player->DynamicInfo.armor, 0) << "people have none of it";
}

TEST(PlayerData, AKillReportHasItsLayout) {
  const PlayerKilledData kill{.KillerId = 100001,
                              .VictimId = 200001,
                              .AttackInfo = PlayerKilledData::Headshot | PlayerKilledData::King,
                              .WeaponSlot = WeaponSlotType::Melee,
                              .HpFromMax = 300,
                              .Assistants = {{300001, 2}},
                              .DamageType = DamageType::EffectArmorOnly,
                              .KillerJumped = true};
  const Bytes bytes = kill.Serialize();
  ASSERT_EQ(bytes.size(), 64u);
  EXPECT_EQ(bytes[8], 6) << "headshot and king";
  EXPECT_EQ(bytes[9], 2);
  EXPECT_EQ(bytes[27], 1) << "one assistant";
  EXPECT_EQ(bytes[33], 2);
  EXPECT_EQ(bytes[34], 1);
  const auto read = PlayerKilledData::Deserialize(bytes);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Serialize(), bytes);
  EXPECT_FALSE(read->Suicide());
}

TEST(PlayerData, DamagedBytesGiveNone) {
  const TestScene scene;
  const Bytes whole = Bot().Serialize(/*isBot=*/true);
  const auto read = [](std::span<const std::uint8_t> bytes) {
    return PlayerInitializationData::Deserialize(bytes, /*isBot=*/true).has_value();
  };
  std::size_t end = whole.size();
  while (read(std::span(whole).first(end))) --end;
  EXPECT_GT(end, whole.size() / 2);
  for (std::size_t size = 0; size <= end; ++size) EXPECT_FALSE(read(std::span(whole).first(size))) << size;

  const std::size_t weapons = 2 + 4 + 2 + 4 + 2 + 4 + 4 + 2 + 3 + 68 + 36;  // offset of the number of weapons
  for (const std::uint8_t last : {0x7f, 0xff}) {
    Bytes bytes = whole;
    bytes[weapons + 3] = last;
    EXPECT_FALSE(read(bytes));
  }
}

}  // namespace
}  // namespace game
