// Progression and loadout of a signed-in player, and what the server is told of the player's battles.
#include <gmock/gmock.h>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/player/records/PlayerData.h"
#include "tests/TestClient.h"

namespace game {
namespace {

using testing::HasSubstr;

struct WeaponsTest : testing::Test {
  WeaponsTest() {
    EXPECT_TRUE(client.SignIn());
    profile["id"] = Profile().Id();
    client.scene.Log();
    server->heard.clear();
  }

  template <class T> T& Get() { return *TheGame::ioc().getClass<T>(); }
  void Push(std::string_view name, const Json& json) {
    server->rules->Announce(name, json.dump()), client.scene.Frames(2);
  }
  std::string Heard() { return client.scene.Frames(2), std::exchange(server->heard, {}); }

  const TemporaryFolder data;
  std::shared_ptr<TestServer> server = std::make_shared<TestServer>(data.Path());
  TestClient client{server};
  Json profile = (*ParseJson(*ReadFile("backend/testing/content/meta/accounts.json")))["player"];
};

Json Node(int id, std::vector<int> parents, int owner, int weapon, int upgrade) {
  return {{"id", id}, {"start_a", parents}, {"weapon_owner", owner}, {"weapon_id", weapon}, {"upgrade_id", upgrade}};
}

TEST_F(WeaponsTest, TheTreeEndsWhateverTheGraph) {
  IWeaponUpgrades& upgrades = Get<IWeaponUpgrades>();
  Push("cfg", {{"weaponProgress",
                {Node(0, {}, 0, 0, 0), Node(10, {0}, 1, 1, 0), Node(11, {10, 12}, 1, 0, 11),
                 Node(12, {11, 10}, 1, 0, 12), Node(13, {12}, 3, 3, 0), Node(14, {13}, 3, 0, 14)}}});
  EXPECT_THAT(client.scene.Log(), HasSubstr("Node 11 of the weapons' graph stands below itself"));
  EXPECT_EQ(upgrades.Tree().AllNodes().size(), 5u);
  EXPECT_EQ(upgrades.Tree().WeaponNodes().size(), 2u);
  const auto rifle = upgrades.Tree().GetTreeFrom(1), machinegun = upgrades.Tree().GetTreeFrom(3);
  EXPECT_EQ(rifle->ChildWeapons().size(), 2u) << "one for each way";
  const WeaponProgressNode& upgrade = *machinegun->ChildNodes().at(0);
  EXPECT_EQ(upgrade.RootNode(), machinegun);
  EXPECT_EQ(upgrade.Step(), 1);
  EXPECT_EQ(upgrade.FirstMissing()->WeaponProgressData().Id(), 12) << "which the rifle leads to";
  EXPECT_EQ(upgrades.FindFirstParentWeaponNodes(11), std::vector{upgrades.WeaponProgress()[1]});

  Json lattice = {Node(0, {}, 0, 0, 0), Node(1, {0}, 1, 0, 1), Node(2, {0}, 1, 0, 1)};
  for (int i = 3; i < 83; ++i) lattice.push_back(Node(i, {(i - 1) / 2 * 2 - 1, (i - 1) / 2 * 2}, 1, 0, 1));
  Push("cfg", {{"weaponProgress", lattice}});
  EXPECT_THAT(client.scene.Log(), HasSubstr("too large"));
  Push("cfg", {{"weaponProgress", {Node(0, {}, 0, 0, 7), Node(1, {0}, 1, 1, 0)}}});
  EXPECT_EQ(upgrades.Tree().WeaponNodes().size(), 1u) << "though its beginning is no beginning";
}

TEST_F(WeaponsTest, APurchaseIsSeenWithTheProfileThatBringsIt) {
  IWeaponUpgrades& upgrades = Get<IWeaponUpgrades>();
  int updates = 0;
  upgrades.Updated += [&] { ++updates; };
  Push("weapon_new", {{"i", 99}});
  Push("upgrade_new", {{"i", 11}}), Push("weapon_new", {{"i", 3}});
  EXPECT_EQ(updates, 0);
  const IBoughtWeaponStorage& bought = Get<IBoughtWeaponStorage>();
  const BoughtWeaponData* rifle = bought.TryGet(1, true);
  profile["pp"].push_back({{"pid", 11}, {"s", 1}}), profile["wl"].push_back({{"i", 3}});
  Push("player", profile);
  EXPECT_EQ(updates, 2);
  EXPECT_TRUE(rifle && bought.TryGet(1, true) == rifle && bought.IsPurchased(3)) << "whoever keeps a record keeps it";
  EXPECT_TRUE(upgrades.WeaponProgress()[2]->Opened());
  Push("player", profile), Push("upgrade_new", {{"i", 11}});
  EXPECT_EQ(updates, 3);

  profile["id"] = "somebody else";
  profile["wl"] = Json::array();
  Push("player_init", profile), Push("cfg", Json::object());
  EXPECT_FALSE(bought.IsPurchased(3));
}

TEST_F(WeaponsTest, OnlyWhatFitsIsEquipped) {
  IPlayerEquipment& equipment = Get<IPlayerEquipment>();
  std::string story;
  const auto equip = [&](int slot, int id) {
    return equipment.TryEquipMainWeapon(slot, id, {4, 5, 6}, [&story, id](bool isDone) {
      story += std::to_string(id) + (isDone ? " done; " : " refused; ");
    });
  };
  for (const int id : {1, 3, 13, 99}) EXPECT_FALSE(equip(0, id)) << "worn, not bought, a knife, unknown";
  EXPECT_EQ(std::exchange(story, {}), "1 refused; 3 refused; 13 refused; 99 refused; ");
  EXPECT_EQ(Heard(), "");

  profile["wl"].push_back({{"i", 3}}), profile["wl"].push_back({{"i", 5}, {"s", "Ember"}});
  profile["w0"]["d"] = {{"id", 1}};
  profile["w1"]["d"] = {{"id", 2}};
  profile["pbi"]["aa"] = "";
  Push("player", profile), Push("cfg", Json::object());
  EXPECT_EQ(equipment.Ability().ServerData, "GrenadeAbility");
  EXPECT_TRUE(equip(0, 3) && equip(0, 5));
  EXPECT_EQ(Heard(),
            "[\"player_set_weapon\",{\"s\":0,\"i\":3,\"sk\":\"Default\",\"m0\":4,\"m1\":5,\"m2\":6}]\n"
            "[\"player_set_weapon\",{\"s\":0,\"i\":5,\"sk\":\"Ember\",\"m0\":4,\"m1\":5,\"m2\":6}]\n");
  profile["w0"]["d"] = {{"id", 5}};
  Push("player", profile);
  EXPECT_EQ(story, "3 refused; 5 done; ");
  EXPECT_EQ(equipment.MainWeaponModels()[0].SkinId, "Ember");
  equipment.TrySwapWeapons();
  EXPECT_EQ(Heard(), "[\"player_swap_weapon\",{\"w0\":2,\"w1\":5}]\n");
}

TEST_F(WeaponsTest, EachMemberOfAProfileHasItsPlace) {
  PlayerState& player = Profile();
  IPlayerEquipment& equipment = Get<IPlayerEquipment>();
  std::string name, ability;  // as listeners were last told
  int avatar = 0;
  player.OnNameChanged += [&](const std::string& now) { name = now; };
  player.OnAvatarChanged += [&](int now) { avatar = now; };
  equipment.AbilityUpdated += [&] { ability = equipment.Ability().ServerData; };
  const auto man = [&]() -> const PlayerAppearance& { return player.SkinConfiguration(BodyType::HumanMale); };
  const auto woman = [&]() -> const PlayerAppearance& { return player.SkinConfiguration(BodyType::HumanFemale); };
  const struct {
    const char* member;
    Json value;
    std::function<Json()> shown;
  } members[] = {
      {"/pbi/n", "Zoe", [&] { return name; }},
      {"/pbi/a", 3, [&] { return avatar; }},
      {"/pbi/st", 1, [&] { return static_cast<int>(player.SkinConfiguration().Type); }},
      {"/pbi/sk/mhl", "1", [&] { return man().HelmetId; }},
      {"/pbi/sk/mh", "2", [&] { return man().HeadId; }},
      {"/pbi/sk/mb", "3", [&] { return man().BodyId; }},
      {"/pbi/sk/fhl", "4", [&] { return woman().HelmetId; }},
      {"/pbi/sk/fh", "5", [&] { return woman().HeadId; }},
      {"/pbi/sk/fb", "6", [&] { return woman().BodyId; }},
      {"/pbi/pte", 99'999'999'999, [&] { return player.IsPremium() ? 99'999'999'999 : 0; }},
      {"/pbi/aa", "Shield", [&] { return ability; }},
      {"/m/e", 7, [&] { return player.Resources().Exp; }},
      {"/m/s", 8, [&] { return player.Resources().Soft; }},
      {"/m/h", 9, [&] { return player.Resources().Hard; }},
      {"/w0/s", "Ember", [&] { return equipment.MainWeapons()[0].SkinId; }},
      {"/w1/s", "Frost", [&] { return equipment.MainWeapons()[1].SkinId; }},
      {"/w1/m2", 4, [&] { return equipment.MainWeapons()[1].Abilities[2]; }},
  };
  const auto all = [&] {
    Json shown;
    for (const auto& each : members) shown[each.member] = each.shown();
    return shown;
  };
  for (const auto& [hand, id] : {std::pair("w0", 1), std::pair("w1", 2)}) profile[hand]["d"] = {{"id", id}};
  Push("player", profile);
  for (const auto& [member, value, shown] : members) {
    Json expected = all();
    EXPECT_NE(expected[member], value);
    expected[member] = value;
    profile[Json::json_pointer(member)] = value;
    Push("player", profile);
    EXPECT_EQ(all(), expected) << member;
  }
}

TEST_F(WeaponsTest, WhoQuitsSaysGoodbye) {
  client.Manager->Object().Destroy();
  EXPECT_EQ(Heard(), "goodbye\n");
}

TEST_F(WeaponsTest, DeedsAreToldToTheServer) {
  client.scene.Run(1.1), Heard();
  for (const int damage : {10, 20, 5})
    Broadcaster::Raise(LocalDamageMessageSended{damage, false, WeaponSlotType::MainPrimary});
  Broadcaster::Raise(LocalDamageMessageSended{7, false, WeaponSlotType::Melee});
  Broadcaster::Raise(LocalDamageMessageSended{50, true, WeaponSlotType::MainSecondary});
  Broadcaster::Raise(KillLocalEnemy{true, {.WeaponSlot = WeaponSlotType::Melee, .KillerJumped = true}});
  Broadcaster::Raise(KillLocalEnemy{false, {}});  // a bot's kill
  Broadcaster::Raise(LocalPlayerAssistsSomebody{{.WeaponSlot = WeaponSlotType::Ability}});
  Broadcaster::Raise(LocalPlayerJumped{true}), Broadcaster::Raise(LocalPlayerJumped{false});
  for (int i = 0; i < 5; ++i) Broadcaster::Raise(LocalPlayerMoved{Vec3(0, 0, 4)});
  client.scene.Run(1.1);
  EXPECT_EQ(Heard(), R"(["player_event",{"t":0,"s":1,"d":50,"h":true}]
["player_event",{"t":1,"s":2,"j":true}]
["player_event",{"t":2,"s":3}]
["player_event",{"t":3}]
["player_event",{"t":4,"l":10}]
["player_event",{"t":4,"l":10}]
["player_event",{"t":0,"s":0,"d":35,"h":false}]
["player_event",{"t":0,"s":2,"d":7,"h":false}]
)");
  client.scene.Run(3);
  EXPECT_EQ(Heard(), "") << "each once";
}

}  // namespace
}  // namespace game
